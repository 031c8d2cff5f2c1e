namespace Dravon;

/// <summary>Tells who has raided the home island while the player was away.</summary>
public sealed partial class ModalPVPBattleLogRoundupDialog
{
    // Later: whether the log holds raids that the player has not seen.
    public static bool GetHasRecentAttacks() => false;

    // Later: lists them.
    /// <param name="onComplete">Hears whether the player wants to see the battle log.</param>
    public static void InvokeAsync(Action<bool> onComplete) => onComplete(false);
}
