namespace Dravon;

/// <summary>The layout editor's tray of buildings that stand nowhere.</summary>
public sealed partial class UILayoutBuildDialog : Script
{
    readonly List<MetaCard> cards = [];

    public static void AddNewCard(MetaCard card) => AddNewCards([card]);

    public static void AddNewCards(List<MetaCard> cards) =>
        SceneObject.First<UILayoutBuildDialog>().Alive?.cards.AddRange(cards);

    // Later: the tray itself, once it derives from UIBuildDialogBase.
    public static UIBuildDialogBase? GetBuildDialog() => null;

    // Later: keeps the finger that carries a building from scrolling the tray.
    public static void LockScroll() { }

    // Later: lets the tray scroll again.
    public static void UnlockScroll() { }
}
