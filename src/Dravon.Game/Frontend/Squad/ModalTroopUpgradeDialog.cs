namespace Dravon;

/// <summary>What a boot camp or a war factory can research.</summary>
public sealed partial class ModalTroopUpgradeDialog
{
    // Later: opens the list of research.
    public static void InvokeAsync(
        string titleKey, string promptKey, string unlockBuildingPrefix, string[] cardFilter, string[] statFilter,
        (string Prefix, string NameKey)[] groups, bool showAttackTypes, Action? onClose)
    {
    }
}
