using Content = Dravon.LeaderboardEntryItemBase.Content;

namespace Dravon;

/// <summary>A player on a leaderboard.</summary>
public sealed record PlayerPanelSlotData(MetaPersonalLBSlot PlayerData, Content ContentToShow)
    : PanelSlotData(ContentToShow)
{
    public override bool IsOwn => PlayerData.ProfileID == Profile.GetAnalID();

    public override (long Value, long Value2) Values => (PlayerData.Value, PlayerData.Value2);

    static ProfileManager Profile => ProfileManager.Instance;

    public static IEnumerable<PanelSlotData> InServerOrder(MetaPersonalLB? board, Content content) => InServerOrder(
        board?.TopN, board?.AroundUs, board?.OurPosition ?? 0, slot => new PlayerPanelSlotData(slot, content));

    /// <summary>
    /// The board with the player's own row as they are now, where their value puts it: the board may be some minutes old.
    /// </summary>
    public static IEnumerable<PanelSlotData> BuildLeaderboard(MetaPersonalLB? board, Content content, int spacer)
    {
        if (board == null)
            return [];

        var own = OwnSlot(content);
        var top = Others(board.TopN);
        var around = Others(board.OurPosition > board.TopN?.Count ? board.AroundUs : null);
        var isRanked = content is >= Content.Trophies and <= Content.Legend;
        return around.Count == 0 || (top.Count > 0 && (!isRanked || own.Value >= top[^1].Value))
            ? Numbered(Sort([own, .. top]), first: 1)
            : Numbered(Sort(top), first: 1).Concat(Numbered(Sort([own, .. around]), board.OurPosition - 1, spacer));

        List<MetaPersonalLBSlot> Others(List<MetaPersonalLBSlot>? slots) =>
            slots?.FindAll(slot => slot.ProfileID != own.ProfileID) ?? [];

        IEnumerable<PanelSlotData> Sort(List<MetaPersonalLBSlot> slots) =>
            slots.Select(slot => new PlayerPanelSlotData(slot, content)).OrderByDescending(slot => slot.Values);
    }

    public override LeaderboardEntryItemBase? Populate(LeaderboardEntryItemBase? row, UIPanel list)
    {
        var item = (LeaderboardPlayerEntryItem?)row
            ?? LeaderboardEntryItemBase.CreateAndBind<LeaderboardPlayerEntryItem>(list);
        item?.Populate(PlayerData, VisiblePosition, ContentToShow, Subtitle);
        return item;
    }

    static MetaPersonalLBSlot OwnSlot(Content content)
    {
        var cartel = CartelDataManager.Instance.GetCachedPlayerCartelData();
        return new()
        {
            ProfileID = Profile.GetAnalID(),
            Value = OwnValue(content),
            Name = new(Profile.GetName()),
            CartelID = cartel.InternalID,
            CartelName = new(cartel.Name),
            CartelIcon = cartel.Icon,
        };
    }

    static long OwnValue(Content content) => content switch
    {
        Content.Trophies => Profile.Trophies,
        Content.XP => MenuMode_Helpers.GetHeroXP(),
        Content.PVPGold => FromRaids(Commodities.Gold),
        Content.PVPOil => FromRaids(Commodities.Oil),
        Content.PVPElixir => FromRaids(Commodities.Elixir),
        Content.PVPAttack => FromRaids(Leaderboards.WonRaids),
        Content.PVPRevenge => FromRaids(Leaderboards.WonRevenges),
        Content.Legend => Profile.Commodity(Leaderboards.LegendPoints),
        Content.None or Content.EventPoints => 0,
    };

    static int FromRaids(string commodity) => Profile.FindCard(commodity)?.ValuePvP ?? 0;
}
