namespace Dravon;

/// <summary>Shows the counters that a screen asks for, and gives the labels of buildings their turns.</summary>
public sealed class ResourceManager : MonoSingletonAuto<ResourceManager>
{
    [Flags]
    public enum PlayerStatTypes
    {
        None = 0,
        XP = 1,
        Builders = 2,
        Trophies = 4,
        Shield = 8,
        Dynamic = 16,
        Gems = 32,
        Gold = 64,
        Elixir = 128,
        Oil = 256,
        FreeGems = 512,
        FreeGacha = 1024,
        Offer = 2048,
        Tickets = 4096,
        QuestEvent = 8192,
        Recorder = 16384,

        Common = XP | Gems | Gold,
        MainMenu = Common | Builders | Elixir | Oil | FreeGems | FreeGacha | Offer | QuestEvent | Recorder,
        RBaseEdit = None,
        Archipelago = Gems | Gold | Elixir | Oil | Recorder,
        PVP = Trophies | Shield,
        GachaMode = XP | Gems | Tickets,
        All = Recorder - 1,
    }

    /// <summary>These count down to something, so they are switched off as well as collapsed.</summary>
    const PlayerStatTypes Timed =
        PlayerStatTypes.FreeGems | PlayerStatTypes.FreeGacha | PlayerStatTypes.Offer | PlayerStatTypes.QuestEvent;

    /// <summary>In the order of their bits.</summary>
    static readonly string[] ElementNames =
    [
        "Grid:XP", "Grid:Builders", "PF_Currency:commodityTrophy", "PF_Currency:commodityShield",
        "PF_Currency:dynamicCommodity", "PF_Currency:commodityGem", "PF_Currency:commodityGold",
        "PF_Currency:commodityElixir", "PF_Currency:commodityOil", "Grid: Free Gems", "Grid: Free Gacha", "Grid: Offer",
        "PF_Currency:commodityTicket", "Grid: Quest Event", "Grid: Recorder",
    ];

    readonly List<ResourceItem> resources = [];
    UIElement?[] playerStatElements = [];
    PlayerStatTypes wantedStats;
    CardsWatch badgeCards;

    /// <summary>Whose turn it is; -1 for the step between two rounds.</summary>
    int turn = -1;

    /// <summary>What the counters stand in, at the upper edge of the screen.</summary>
    public UIElement? CounterRows { get; private set; }

    /// <summary>What the badges stand in, below the counters.</summary>
    public UIElement? Badges { get; private set; }

    static int NumStats => ElementNames.Length;

    static UIElement? StatsRoot => MenuController.CommonElements?.UiElement_playerStats;

    public void BindStats()
    {
        CounterRows = StatsRoot.Alive?.Host.Need<UIElement>("StackPanel:Rows");
        Badges = StatsRoot.Alive?.Host.Need<UIElement>("StackPanel: Badges");
        playerStatElements = Array.ConvertAll(ElementNames, name => StatsRoot.Alive?.Host.Below<UIGrid>(name));
    }

    public void EnableStats(PlayerStatTypes stats, int zIndex)
    {
        if (StatsRoot.Alive is not { } root)
            return;

        if (stats == PlayerStatTypes.None)
            root.Host.Active = false;
        else
            UIHelper.ShowRoot(root);

        (root.ZIndex, wantedStats) = (zIndex, stats);
        Badges!.Host.Active = true; // home hides them while a building is being placed

        // Near the prices that they are compared with; over the sea they leave the middle free.
        CounterRows!.HorizontalAlignment = stats == PlayerStatTypes.GachaMode
            ? UIElement.HorizontalAlignmentType.Center
            : UIElement.HorizontalAlignmentType.Left;
        for (var stat = 0; stat < NumStats; stat++)
            EnableStat(stat, IsShown((PlayerStatTypes)(1 << stat)));

        // Where nothing stands before the gems, they would hang alone in the middle of the sky.
        root.Host.Need<UIElement>("PF_Currency:commodityGem").Column = (stats & PlayerStatTypes.XP) != 0 ? 2 : 0;
    }

    /// <summary>Asks each badge of this screen again whether it has anything to show.</summary>
    public void RefreshBadges()
    {
        for (var stat = 0; stat < NumStats; stat++)
        {
            if ((PlayerStatTypes)(1 << stat) is var badge && (Timed & badge) != 0)
                EnableStat(stat, IsShown(badge));
        }
    }

    /// <param name="stat">The number of its bit.</param>
    public void EnableStat(int stat, bool enabled)
    {
        if (playerStatElements.ElementAtOrDefault(stat).Alive is not { } element)
            return;

        element.SetShown(enabled);
        if ((Timed & (PlayerStatTypes)(1 << stat)) != 0)
            element.Host.Active = enabled;
    }

    public UIElement? GemCounter => playerStatElements.ElementAtOrDefault(int.Log2((int)PlayerStatTypes.Gems));

    public UIButton? GetGemShopButton() => GemCounter.Alive?.Host.Below<UIButton>("Button:Add");

    public void Register(ResourceItem item)
    {
        resources.AddUnique(item);
        turn = -1;
    }

    public void DeRegister(ResourceItem item)
    {
        resources.Remove(item);
        turn = -1;
    }

    /// <summary>True for one label a step at most, so that their checks are spread out.</summary>
    public bool IsMyUpdate(ResourceItem item) => turn >= 0 && resources[turn] == item;

    /// <summary>Whether no label that matters more would lie over this one.</summary>
    public bool HasRoom(ResourceItem item)
    {
        foreach (var other in resources)
        {
            if (other != item && item.GivesWayTo(other))
                return false;
        }

        return true;
    }

    /// <summary>Whether another label gives the same advice in words.</summary>
    public bool IsRepeated(ResourceItem item)
    {
        foreach (var other in resources)
        {
            if (other != item && item.Repeats(other))
                return true;
        }

        return false;
    }

    protected override void OnStep()
    {
        turn = turn + 1 < resources.Count ? turn + 1 : -1;

        // A new Town Hut brings its badges at once, not at the next coming home.
        if ((wantedStats & Timed) == 0 || !badgeCards.HaveChanged || !MenuController.IsOnAScreen)
            return;

        badgeCards.Note();
        RefreshBadges();
    }

    bool IsShown(PlayerStatTypes stat) => (wantedStats & stat) != 0 && stat switch
    {
        PlayerStatTypes.FreeGems => UIFreeGemsInfo.GetIsVisible(),
        PlayerStatTypes.FreeGacha => UIFreeGachaInfo.GetIsVisible(),
        PlayerStatTypes.Offer => UIOfferInfo.GetIsVisible(),
        PlayerStatTypes.QuestEvent => UIQuestEventInfo.GetIsVisible(),
        PlayerStatTypes.Recorder => UIRecorderInfo.GetIsVisible(),
        _ => true,
    };
}
