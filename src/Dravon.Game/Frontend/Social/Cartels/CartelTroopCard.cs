namespace Dravon;

/// <summary>The tile of one kind of troop, in the dialogs that ask for troops and give them.</summary>
abstract class CartelTroopCard(AttributeCardDefinition cardDef)
{
    const int Columns = 3;

    readonly XUIImageLoader imageLoader = new();

    public AttributeCardDefinition CardDef => cardDef;

    protected SceneObject Tile { get; } = MenuControllerAssets.Instance.UiPrefabs.PrefabTroopCard!.Copy();

    protected XUIButton Button { get; } = new();

    /// <summary>Puts the tiles into the grid, three in a row.</summary>
    public static void LayoutTroops(UIGrid grid, IReadOnlyList<CartelTroopCard> cards)
    {
        grid.RowDefinitions = [.. cards.Chunk(Columns).Select(_ => new UIGridRow { Height = UIGridLength.Auto })];
        foreach (var (index, card) in cards.Index())
        {
            var root = card.Tile.Get<UIButton>()!;
            (root.Row, root.Column) = Math.DivRem(index, Columns);
            grid.AddChild(root);
            card.Bind(root);
            card.Populate();
        }
    }

    /// <summary>Takes the tiles out again.</summary>
    public static void RemoveTroops<T>(UIGrid grid, List<T> cards) where T : CartelTroopCard
    {
        cards.ForEach(static card => card.imageLoader.CleanUp());
        cards.Clear();
        grid.DestroyChildElements();
    }

    protected abstract void Populate();

    protected virtual void OnClick()
    {
    }

    void Bind(UIButton root)
    {
        Tile.Name = $"Troop: {FriendlyIDs.Base(cardDef.FriendlyID)}";
        Button.Bind(root, _ => OnClick(), XUIButton.StateType.AnimateImageBrightness);
        imageLoader.Bind(Tile.Need<UIImage>("Image: Card"), handleImageVisibility: true);
        if (cardDef.LevelZeroCard()?.CardIcon is { Length: > 0 } icon)
            imageLoader.LoadFromPath(icon);

        MenuMode_Helpers.GetDamageSpriteAndColour(cardDef.GetAttackType(), out _, out var colour);
        Tile.Need<UIBorder>("Border: Main").Colour = colour;
        Tile.Need<UIImage>("Image: Element").ShowElement(cardDef.GetAttackType());
        Tile.Need<UIBorder>("Border: Overlay").VertexColour = Colour.Black;
        Tile.Need<UITextBlock>("TextBlock: Rank").Text = MenuMode_Helpers.FormatNumber(cardDef.Level);
    }
}
