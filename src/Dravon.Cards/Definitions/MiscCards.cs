namespace Dravon.Cards;

/// <summary>The friendly ids of the cards of their own kind that rules ask for by name.</summary>
public static class MiscCards
{
    /// <summary>Its value is the player's league.</summary>
    public const string League = "miscLeagueLevel";

    public const string VIP = "miscVIP";

    /// <summary>The cells of the map that the player has uncovered.</summary>
    public const string Uncovered = "miscArchUncover";

    /// <summary>What lies on the open water: a chest, and a crate that fell from the sky.</summary>
    public const string SeaChest = "miscArchChest", SeaCrate = "miscArchDrop";

    /// <summary>Then its rating and how far it is unlocked.</summary>
    public const string BargePrefix = "miscBarge_";

    public const string PierChestPrefix = "miscPierReward_";

    /// <summary>What a resource base has sent.</summary>
    public const string BaseDrop = "miscRBaseDrop";

    /// <summary>When the player last opened the chest of a day's stars.</summary>
    public const string StarChest = "miscDailyStar";

    /// <summary>Its value is the day of the last gift from the temple.</summary>
    public const string TempleGift = "miscPullRet";

    /// <summary>How long the player has to wait before the cartel can be asked for troops again.</summary>
    public const string TroopRequest = "miscTroopRequest";

    /// <summary>The requests that the player has given to, and how many troops to each.</summary>
    public const string TroopDonations = "miscTroopDonate";
}
