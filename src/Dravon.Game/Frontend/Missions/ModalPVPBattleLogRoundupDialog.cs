namespace Dravon;

/// <summary>Tells who has raided the home island while the player was away.</summary>
public sealed partial class ModalPVPBattleLogRoundupDialog
{
    public static bool GetHasRecentAttacks() => false;

    /// <param name="onComplete">Hears whether the player wants to see the battle log.</param>
    public static void InvokeAsync(Action<bool> onComplete) => onComplete(false);
}
