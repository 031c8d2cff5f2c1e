namespace Dravon;

/// <summary>Celebrates the hero's new level.</summary>
public sealed partial class ModalLevelUpAnimationDialog
{
    /// <param name="onComplete">Gets the screen to go to next; NoMode to stay.</param>
    public static void InvokeAsync(int heroPoints, List<MetaCard> rewardCards, Action<MenuModes> onComplete) =>
        onComplete(MenuModes.NoMode);
}
