namespace Dravon.Server;

// The store and the gifts. Each file is read when it is first needed: the start of the server does not wait for it.
public sealed partial class GameData
{
    public OfferData[] Offers => field ??= Rows<OfferData>("OfferData.JSON");

    public MakeItRainData[] BonusGameDays => field ??= Rows<MakeItRainData>("DailyLogIn.JSON");

    public RetentionGift[] RetentionGifts => field ??= Rows<RetentionGift>("RetentionPull.JSON");

    public ConstantRewardData[] ConstantRewards => field ??= Rows<ConstantRewardData>("ConstantRewards.JSON");

    T[] Rows<T>(string file) => FieldReader.Read<T[]>(Text(file), unknownKey: null);
}
