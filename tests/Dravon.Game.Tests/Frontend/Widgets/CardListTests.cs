using static Dravon.XUIGroupedCardList.UICardGroup;

namespace Dravon.Game.Tests;

public sealed class CardListTests : IDisposable
{
    readonly PlayedGame game = PlayedGame.Start();
    readonly GalleryCollection collection;

    public CardListTests()
    {
        game.Loop.Step(60);
        collection = GalleryCollection.On(KitGallery.Show("Squad"));
    }

    List<CardItem> Items => collection.Group.GetCards();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Tiles_are_made_as_they_come_into_view_and_far_ones_give_their_pictures_back()
    {
        Fill(KitGallery.Cards(100));
        var made = 0;
        for (var step = 0; step < 60; step++)
        {
            game.Loop.Step();
            var now = Items.Count(item => item.MiniCard != null);
            Assert.InRange(now - made, 0, 2);
            made = now;
        }

        Assert.Equal(16, made);
        Assert.True(IsShown(Items[0]));

        ScrollBy(rows: 18);
        Assert.Equal(XUIGroupedCardList.GridImageQueue.LoadedLimit, collection.List.CardImageQueue.LoadedCount);
        Assert.False(IsShown(Items[0]));

        ScrollBy(rows: -18);
        Assert.True(collection.List.GetIsVisibleOnScreen(Items[0].MiniCard, allowPartial: false));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Hidden_cards_leave_no_gap_and_a_tap_finds_its_card_after_sorting()
    {
        var cards = KitGallery.Cards(6);
        MetaCard? tapped = null;
        collection.List.SetClickCardHandler((card, _) => tapped = card);
        Fill(cards, [SpecialType.Remove], [cards[1].IID]);
        game.Loop.Step(40);
        Assert.Equal([1, 2, 2, 3, 4, 5], Items.Select(item => item.OrderIndex));
        Assert.Null(Items[1].MiniCard);

        collection.List.RefreshHiddenCards([cards[0].IID]);
        game.Driver.Tap("Button: Sort");
        game.Loop.Step(60);

        var shown = Items.Where(IsShown).ToList();
        Assert.Equal(cards[1..].OrderByDescending(SquadCardDefinition.GetLevel), shown.Select(item => item.Card));
        Assert.All(shown, item => Assert.Equal(Vector2.Zero, item.MiniCard!.GetUIElement()!.Offset));

        shown[0].MiniCard!.GetObject()!.Name = "First";
        game.Driver.Tap("First");
        Assert.Same(shown[0].Card, tapped);
    }

    [Fact]
    public void A_card_whose_picture_is_missing_still_gets_its_tile()
    {
        var cards = KitGallery.Cards(1);
        CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(cards[0].FID)!.CardIcon = "Assets/None";
        Fill(cards);
        game.Loop.Step(20);

        Assert.True(IsShown(Items[0]));
    }

    static bool IsShown(CardItem item) => item.MiniCard?.GetUIElement()!.Visibility == UIElement.VisibilityType.Visible;

    void Fill(List<MetaCard> cards, List<SpecialType>? specials = null, HashSet<MetaID>? hidden = null) =>
        collection.List.Populate(
            new Dictionary<string, List<MetaCard>> { ["All"] = cards },
            new Dictionary<string, List<SpecialType>> { ["All"] = specials ?? [] }, hidden);

    void ScrollBy(int rows)
    {
        var viewer = collection.Get<UIScrollViewer>()!;
        var row = new Vector3(0, -Math.Sign(rows) * collection.Group.CalculateRowHeight(), 0);
        for (var i = 0; i < Math.Abs(rows); i++)
        {
            viewer.SetTargetPosition(viewer.GetTargetPosition() + row * UIManager.DefinitionScalar, immediate: true);
            game.Loop.Step(12);
        }
    }
}
