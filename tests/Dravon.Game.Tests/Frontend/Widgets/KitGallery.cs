namespace Dravon.Game.Tests;

/// <summary>Opens the pages of KitGallery.scene over the running game.</summary>
static class KitGallery
{
    public static SceneObject Show(string page)
    {
        if (!Scene.IsLoaded("KitGallery"))
            Scene.Load("KitGallery");

        var root = Array.Find(SceneObject.All<UIRoot>(), found => found.Host.Name == $"Page:{page}")!;
        root.CameraUI = MenuController.MainUICamera;
        root.Host.Active = true;
        return root.Host;
    }

    /// <summary>A card of every member at a spread of levels, as often as it takes.</summary>
    public static List<MetaCard> Cards(int count)
    {
        var steps = CardDefinitionManager.Instance.CardDefinitions<SquadCardDefinition>()
            .Where(step => step.Rank > 0).ToList();
        return
        [
            .. Enumerable.Range(0, count)
                .Select(i => new MetaCard { FID = steps[i * 97 % steps.Count].FriendlyID, IID = 9000 + i }),
        ];
    }
}

public sealed class GalleryDialog : UISimpleDialogBase;

/// <summary>A screen's part in a card list: one group, sorted by level or attack, and updated in every step.</summary>
public sealed class GalleryCollection : Script
{
    public XUIGroupedCardList List { get; } = new();

    public XUIGroupedCardList.UICardGroup Group => List.CardGroups["All"];

    public static GalleryCollection On(SceneObject page)
    {
        var viewer = page.Need<UIScrollViewer>("Collection");
        var panel = viewer.Host.Need<UIStackPanel>("StackPanel:Content");
        var collection = viewer.Host.Add<GalleryCollection>();
        collection.List.Bind(viewer, panel);
        collection.List.CardGroups["All"] = new SortedGroup(viewer, panel, collection.List.CardImageQueue);
        collection.List.SetPostSortDelegate((criteria, tile) => tile.ShowForSortCriteria(criteria));
        return collection;
    }

    protected override void OnStep() => List.Update();

    sealed class SortedGroup : XUIGroupedCardList.UICardGroup
    {
        public SortedGroup(UIScrollViewer viewer, UIStackPanel panel, XUIGroupedCardList.GridImageQueue queue)
            : base("Collection", viewer, panel, queue, columns: 4)
        {
            CardWidth = 144;
            SetAvailableSortCriteria([.. ExtractSortCriteria("L|A")]);
        }

        protected override Dictionary<MetaID, float[]> GetSortValues(List<CardItem> items) =>
            items.ToDictionary(item => item.Card.IID, item => new[] { KeyOf(item.Card) });

        float KeyOf(MetaCard card) => ActiveSortCriteria switch
        {
            SortCriteria.Level => -SquadCardDefinition.GetLevel(card),
            SortCriteria.ATK => -SquadCardDefinition.GetATK(card),
            _ => 0,
        };
    }
}
