namespace Dravon;

/// <summary>
/// The kinds of notification. In the tunables a set bit offers its kind; in the profile it switches it off. The two
/// permissions are granted where they are set.
/// </summary>
[Flags]
public enum PushNotifType
{
    None = 0,
    ComebackAlerts = 1 << 0,
    SquadCooldowns_DEPRECATED = 1 << 1,
    BuildingAlerts = 1 << 2,
    PromotionAlerts = 1 << 3,
    HQTroopsKilled_DEPRECATED = 1 << 4,
    ClanAlerts = 1 << 5,
    BattleAlerts = 1 << 6,
    ResearchAlerts = 1 << 7,
    HQTroopResearch_DEPRECATED = 1 << 8,
    FREE1 = 1 << 9,
    RewardAlerts = 1 << 10,
    RBaseAlerts = 1 << 11,
    EventAlerts = 1 << 12,

    /// <summary>The player has agreed in the game.</summary>
    GamePermission = 1 << 29,

    DevicePermission = 1 << 30,
}

public static class PushNotifTypeExtensions
{
    extension(PushNotifType flags)
    {
        public static PushNotifType Permissions => PushNotifType.GamePermission | PushNotifType.DevicePermission;

        /// <summary>As the server last sent them.</summary>
        public static PushNotifType OfPlayer => (PushNotifType)ProfileManager.Instance.GetProfile().PushNotifs;

        public static PushNotifType Offered => (PushNotifType)MetaConstsManager.MetaConsts.ServerNotifsEnabled;

        /// <summary>What a player begins with who has just agreed.</summary>
        public static PushNotifType Defaults =>
            (PushNotifType)MetaConstsManager.MetaConsts.DefaultNotifFlags | PushNotifType.GamePermission;

        public bool IsPermitted => flags.HasFlag(PushNotifType.Permissions);
    }
}
