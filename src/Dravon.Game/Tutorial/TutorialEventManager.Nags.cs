namespace Dravon;

// How long each reminder has kept quiet. Whatever their names say, all count the visits home on which no lesson began.
public sealed partial class TutorialEventManager
{
    public NagCounter MissionsSinceSquadLevelNag { get; } = new("SquadLevelMiss");

    public NagCounter MissionsSinceSquadPromoteNag { get; } = new("SquadPromoteMiss");

    public NagCounter MissionsSinceHeroPointsNag { get; } = new("HeroPointsMiss");

    public NagCounter MissionsSinceGachaNag { get; } = new("GachaMiss");

    public NagCounter MissionsSinceInboxNag { get; } = new("Inbox");

    public NagCounter MainMenuSinceGoldNag { get; } = new("GoldMenu");

    public NagCounter MainMenuSinceEmptyPathNag { get; } = new("EmptyPath");

    public NagCounter MissionsSinceAnyNag { get; } = new("AnyMiss");

    public NagCounter[] NagCounters =>
    [
        MissionsSinceSquadLevelNag, MissionsSinceSquadPromoteNag, MissionsSinceHeroPointsNag, MissionsSinceGachaNag,
        MissionsSinceInboxNag, MainMenuSinceGoldNag, MainMenuSinceEmptyPathNag, MissionsSinceAnyNag,
    ];

    /// <summary>The player has just been spoken to, so all reminders keep their distance.</summary>
    public static void ResetNagInterval()
    {
        Instance.MissionsSinceAnyNag.Count = 0;
        Instance.SavePrefs();
    }

    public void LoadPrefs()
    {
        foreach (var counter in NagCounters)
            counter.Count = PlayerPrefsHelper.ReadInt(counter.Key);
    }

    public void SavePrefs()
    {
        foreach (var counter in NagCounters)
            PlayerPrefsHelper.WriteInt(counter.Key, counter.Count);
    }

    /// <summary>A count of visits, and its key among the profile's settings.</summary>
    public sealed class NagCounter(string key)
    {
        public string Key => key;

        public int Count { get; set; }
    }
}
