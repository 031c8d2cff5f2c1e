using System.Collections.Concurrent;

namespace Dravon.Server;

/// <summary>The server's own reading of its data files: what is the same for every player, and for good.</summary>
public sealed class GameData
{
    readonly ConcurrentDictionary<int, int> xpOfLevels = [];

    /// <exception cref="IOException">A file is missing.</exception>
    /// <exception cref="System.Text.Json.JsonException">A file cannot be read.</exception>
    public GameData(string contentFolder)
    {
        Folder = Path.Combine(contentFolder, "server");
        Definitions = CardCatalog.Parse(Text(CardCatalog.FileName));
        Buffs = BuffCatalog.Parse(Text(BuffCatalog.FileName));
        Tunables = MetaConsts.Parse(Text("TweakG_WW4301.JSON"));
        Missions = MissionCatalog.Parse(Text(MissionCatalog.FileName));
        Rules = Json.Read<ServerRules>(Text("ServerRules.JSON"));
        SeaMap = new SeaMap(Json.Read<SeaMap.Layer[]>(Text("ArchipelagoMaps.JSON")));
        LoginGifts = Rows<LoginGift>("PushLoginRewards.JSON");
        Quests = Rows<QuestItem>(QuestItem.FileName);
        Events = new EventCalendar(Text(TimedEvent.FileName));
        Privileges = Rows<VIPInfo>(VIPInfo.FileName);
        Purchases = Rows<PurchaseItem>("Purchase.JSON");
        Lessons = ReadLessons();
        Starter = Json.Read<StarterProfile>(Text("StarterProfile.JSON"));
    }

    public string Folder { get; }

    public CardCatalog Definitions { get; }

    public BuffCatalog Buffs { get; }

    /// <summary>Of a tested value, ask for the alternative of the player's number.</summary>
    public MetaConsts Tunables { get; }

    public MissionCatalog Missions { get; }

    public ServerRules Rules { get; }

    public SeaMap SeaMap { get; }

    public LoginGift[] LoginGifts { get; }

    public QuestItem[] Quests { get; }

    public EventCalendar Events { get; }

    /// <summary>What the guest levels grant.</summary>
    public VIPInfo[] Privileges { get; }

    public PurchaseItem[] Purchases { get; }

    /// <summary>The missions whose wins move the tutorial on.</summary>
    public IReadOnlySet<string> Lessons { get; }

    public StarterProfile Starter { get; }

    // From here on each file is read when it is first needed: the start of the server does not wait for it.
    public Opponent[] Opponents => field ??= Json.Read<Opponent[]>(Text(Opponent.FileName));

    public PopulationRules Population => field ??= Json.Read<PopulationRules>(Text(PopulationRules.FileName));

    public LeagueInfo[] Leagues => field ??= Rows<LeagueInfo>("Leagues.JSON");

    public OfferData[] Offers => field ??= Rows<OfferData>("OfferData.JSON");

    public MakeItRainData[] BonusGameDays => field ??= Rows<MakeItRainData>("DailyLogIn.JSON");

    public RetentionGift[] RetentionGifts => field ??= Rows<RetentionGift>("RetentionPull.JSON");

    public ConstantRewardData[] ConstantRewards => field ??= Rows<ConstantRewardData>("ConstantRewards.JSON");

    public Chatter Chatter =>
        field ??= new(Json.Read<Dictionary<string, string>>(Text("QuorlLocalisedText_en.JSON")).Keys);

    /// <summary>The highest league whose least number of trophies is reached.</summary>
    public int LeagueOf(int trophies) => Math.Max(Array.FindLastIndex(Leagues, league => league.Min <= trophies), 0);

    public int XPToReach(int level) => xpOfLevels.GetOrAdd(level, HeroCardDefinition.XPToReach, Definitions);

    HashSet<string> ReadLessons() =>
    [
        .. Json.Read<TutorialStep[]>(Text("TutorialData.JSON"))
            .Where(step => Tunables.MissionTutorials.Contains(step.FriendlyID))
            .SelectMany(step => (step.Data ?? []).Take(1)),
    ];

    T[] Rows<T>(string file) => FieldReader.Read<T[]>(Text(file), unknownKey: null);

    string Text(string file) => File.ReadAllText(Path.Combine(Folder, file));

    sealed record TutorialStep(string FriendlyID, string[]? Data);
}
