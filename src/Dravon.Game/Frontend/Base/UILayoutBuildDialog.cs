namespace Dravon;

/// <summary>The layout editor's tray of buildings that stand nowhere.</summary>
public sealed partial class UILayoutBuildDialog : Script
{
    readonly List<MetaCard> cards = [];

    public static void AddNewCard(MetaCard card) => AddNewCards([card]);

    public static void AddNewCards(List<MetaCard> cards) =>
        SceneObject.First<UILayoutBuildDialog>().Alive?.cards.AddRange(cards);
}
