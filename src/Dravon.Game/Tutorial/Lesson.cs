using static Dravon.TutorialDialog;
using TutorialData = Dravon.TutorialEventManager.TutorialData;

namespace Dravon;

/// <summary>Something that the guides teach or remind of, and the hand leads to.</summary>
/// <remarks>
/// It is due while the criteria of its row in TutorialData.JSON hold; a reminder has no row. The guides speak of the first
/// that is due whenever the player comes home or a lesson ends there. It ends where the player does what it teaches, or when
/// their cards show it: for good, or until the next visit home if it cannot be paid.
/// </remarks>
public sealed partial class Lesson
{
    static readonly List<Lesson> InOrder = [];

    /// <summary>They come in this order: the first that is due is taught, and the others wait.</summary>
    public static readonly Lesson
        FirstPlay = new("firstPlay"),
        BuildTurret = new("buildTurretOnPath", MenuModes.MainMenu, DoBuildTurret),
        PlayMission2 = new("playMission2_1", MenuModes.Archipelago, DoPlayMission2),
        EnterName = new("enterName_1", MenuModes.MainMenu, DoEnterName_1),
        CollectLoot = new("collectLoot", start: DoCollectLoot, afterWords: true),
        PickSquadCard = new("pickSquadCard_1", start: DoPickSquadCard_1, afterWords: true),
        UpgradeTurret = new("upgradeTurret", MenuModes.MainMenu, DoUpgradeTurret),
        PlayMission3 = new("playMission3_1", MenuModes.Archipelago, DoPlayMission3_1),
        SecondBuilder = new("secondBuilder_1", MenuModes.MainMenu, DoSecondBuilder_1),
        BuildMine = new("buildMine_1", MenuModes.MainMenu, DoBuildMine_1),
        BuildStorage = new("buildStorage_1", MenuModes.MainMenu, DoBuildStorage_1),
        PlayMissionD = new("playMissionD_1", MenuModes.Archipelago, DoPlayMissionD_1),
        FreeGems = new("freeGems", MenuModes.MainMenu, DoFreeGems, afterWords: true),
        PlayBootCamp = new("playBootCamp_1", MenuModes.Archipelago, DoPlayBootCamp_1),
        Quests = new("quests_1", start: DoQuests_1, afterWords: true),
        PushRequests = new("pushRequests", start: DoPushRequests),
        UpgradeHQ = new("upgradeHQ_1", MenuModes.MainMenu, DoUpgradeHQ_1, afterWords: true),
        UpgradeSquad = new("upgradeSquad_1", MenuModes.Squad, DoUpgradeSquad_1),
        UpgradeSquadB = new("upgradeSquadB_1", MenuModes.Squad, DoUpgradeSquadB_1),
        PlayMission4 = new("playMission4_1", MenuModes.Archipelago, DoPlayMission4_1),
        PlayAdvBootCamp = new("playAdvBootCamp_1", MenuModes.Archipelago, DoPlayAdvBootCamp_1),
        PromoteSquad = new("promoteSquad_1", MenuModes.Squad, DoPromoteSquad),
        PierPvPUnlock = new("pierPVPUnlock", start: DoPierPVPUnlock, afterWords: true),
        JoinCartel = new("joinClan", start: DoJoinCartel, afterWords: true),
        RateGame = new("rateGame", start: DoRateGame),
        EquipSquad = new("equipSquad", MenuModes.Squad, DoEquipSquad, afterWords: true),
        CollectBarge = new("collectBarge", start: DoCollectBarge, afterWords: true),
        BargesFull = new("bargesFull", start: DoBargesFull, afterWords: true);

    /// <summary>A place or an event gives these.</summary>
    public static readonly Lesson
        PvPShip = new("pvpShip", MenuModes.Archipelago, afterWords: true),
        PvPUnlocked = new("pvpUnlocked"),
        FillSquad = new("squadBuilder_1"),
        HeroPoints = new("heroPoints_1"),
        GeneralBuff = new("generalBuff", afterWords: true),
        PierSelectEarly = new("pierSelectEarly"),
        FirstRaiseLand = new("firstRaiseLand"),
        FirstVIP = new("firstVIP");

    /// <summary>Reminders.</summary>
    public static readonly Lesson
        FreeGacha = new("GachaNag", MenuModes.Gacha, afterWords: true),
        InboxRewards = new("Inbox", afterWords: true);

    static Lesson? given;

    readonly Func<bool>? start;
    readonly bool afterWords;

    /// <summary>It was out of reach when the guides last looked, or has been since.</summary>
    bool isPutOff;

    static Lesson() => GameLoop.OnReset(() =>
    {
        given = null;
        InOrder.ForEach(static lesson => lesson.isPutOff = false);
    });

    /// <param name="screen">Where the hand calls the player from any other. Without, it only waits where its spot is.</param>
    /// <param name="start">For the guides, on the home island: true if they have begun.</param>
    /// <param name="afterWords">The hand waits for the guides, and goes with <see cref="End"/>.</param>
    Lesson(string id, MenuModes screen = MenuModes.NoMode, Func<bool>? start = null, bool afterWords = false)
    {
        (ID, Screen, this.start, this.afterWords) = (id, screen, start, afterWords);
        InOrder.Add(this);
    }

    /// <summary>What the hand leads to: the lesson that the guides have begun, or else the first that is due.</summary>
    public static Lesson? Current => given ?? InOrder.Find(
        static lesson => lesson is { afterWords: false, Screen: not MenuModes.NoMode, IsDue: true });

    /// <summary>The first that is due of those that lead to a mission.</summary>
    public static Lesson? DueMission => InOrder.Find(
        static lesson => MetaConstsManager.MetaConsts.MissionTutorials.Contains(lesson.ID)
            && lesson is { IsDue: true, Target: not null });

    /// <summary>The guides have begun one that has an end of its own, and no other starts until then.</summary>
    public static bool IsOneGiven => given != null;

    public string ID { get; }

    public MenuModes Screen { get; }

    /// <summary>Null for a reminder.</summary>
    public TutorialData? Step => Lessons.GetData(ID);

    public bool IsDue
    {
        get
        {
            if (Step == null && Lessons.TutorialSteps.Count > 0)
                Log.WrongName("row of TutorialData.JSON", ID);
            return !isPutOff && Lessons.IsActive(Step);
        }
    }

    public bool IsLearnt => Lessons.IsComplete(ID);

    public bool IsCurrent => Current == this;

    /// <summary>The hand has nothing more to show for it.</summary>
    public bool IsOver => given != this && (afterWords || isPutOff || IsLearnt);

    static TutorialEventManager Lessons => TutorialEventManager.Instance;

    public static Lesson? Find(string id) => InOrder.Find(lesson => lesson.ID == id);

    /// <summary>Has the guides speak of the first that is due.</summary>
    public static bool StartNext()
    {
        FollowCards();
        InOrder.ForEach(static lesson => lesson.isPutOff = lesson.IsOutOfReach);
        return InOrder.Exists(static lesson => lesson.start?.Invoke() == true);
    }

    /// <summary>For whenever the player's cards have changed: ends what they show to be done, or to be out of reach.</summary>
    public static void FollowCards()
    {
        var led = Current;
        foreach (var done in InOrder.FindAll(static lesson => lesson is { IsLearnt: false, IsDone: true }))
            done.Learn();
        while (Current is { IsOutOfReach: true } lesson)
        {
            lesson.End();
            lesson.isPutOff = true;
        }

        if (led?.IsOver == true)
            MenuMode_MainMenu.LeaveLesson();
    }

    /// <summary>Whatever the guides have begun is over, learnt or not.</summary>
    public static void EndGiven() => given = null;

    /// <summary>For a screen that is left: what only it can show must not hold back the lessons of the next.</summary>
    public static void EndThoseOfScreen()
    {
        if (given == BargesFull || given == CollectBarge || given == PvPShip || given == GeneralBuff)
            given = null;
    }

    /// <summary>For the guides: from now on the hand leads there.</summary>
    public void Give() => given = this;

    /// <returns>Whether the hand was leading there. Any other lesson goes on.</returns>
    public bool End()
    {
        if (given != this)
            return false;

        given = null;
        return true;
    }

    /// <summary>Ends it for good. At home the next that is due comes as soon as the player is free.</summary>
    public void Learn()
    {
        End();
        if (IsLearnt)
            return;

        Lessons.Consume(ID);
        MenuMode_MainMenu.CheckForLessons();
    }
}
