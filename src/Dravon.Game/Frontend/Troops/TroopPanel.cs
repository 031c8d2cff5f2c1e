namespace Dravon;

/// <summary>The tile of one research: its level and next price, or in grey the reason why it cannot be had.</summary>
sealed class TroopPanel
{
    static readonly Colour ColourOverlayPulse = Colour.FromBytes(116, 220, 0);

    readonly SceneObject tile;
    readonly string unlockBuildingFIDPrefix;
    readonly UIBorder uiBorderOverlay;
    readonly XUIButton button = new();
    readonly XUIImageLoader imageLoader = new();
    MetaCard? card; // null until the player has it
    bool isUpgrading;
    int shownLevel = int.MaxValue;
    CardsWatch cards;

    /// <param name="listed">Stands for a card that the player does not have.</param>
    public TroopPanel(
        UIButton root, AttributeCardDefinition listed, string buildingFIDPrefix, Action<TroopPanel> onClick)
    {
        (tile, unlockBuildingFIDPrefix, CardDef) = (root.Host, buildingFIDPrefix, listed);
        uiBorderOverlay = tile.Need<UIBorder>("Border: Overlay");
        button.Bind(root, _ => onClick(this), XUIButton.StateType.AnimateImageBrightness);
        button.InstallEventHandlers();
        imageLoader.Bind(tile.Need<UIImage>("Image: Card"), handleImageVisibility: true);
        if (listed.LevelZeroCard()?.CardIcon is { Length: > 0 } icon)
            imageLoader.LoadFromPath(icon);

        Refresh();
    }

    public AttributeCardDefinition CardDef { get; private set; }

    public void Refresh()
    {
        cards.Note();
        card = AttributeCardDefinition.GetCard(FriendlyIDs.Base(CardDef.FriendlyID));
        CardDef = CardDefinitionManager.Instance.CardDefinition<AttributeCardDefinition>(card?.FID) ?? CardDef;
        isUpgrading = card?.UnderConstruction() == true;

        var obstacle = Obstacle();
        var price = (obstacle == null ? CardDef.GetResearchCost() : null).GetValueOrDefault();
        var coin = tile.Need<UIImage>("Image: Overlay");
        coin.SetShown(price.Commodity != null);
        coin.AtlasSprite = price.Commodity ?? coin.AtlasSprite;
        var caption = tile.Need<UITextBlock>("TextBlock: Overlay");
        caption.Text = obstacle ?? MenuMode_Helpers.FormatNumber(price.Amount);
        caption.FontColour = price.Commodity == null || ProfileManager.Instance.Rules.CanAfford([price])
            ? Colour.White
            : UICommodityAmount.Unaffordable;
        tile.Need<UIElement>("Grid: Rank").SetShown(card != null && CardDef.Level > 0);
        tile.Need<UITextBlock>("TextBlock: Rank").Text = MenuMode_Helpers.FormatNumber(CardDef.Level);
        if (CardDef.Level > shownLevel)
            tile.Need<UIElement>("Grid: Rank").StampRank();
        shownLevel = CardDef.Level;

        // Only what the player does not have yet is a dark shape.
        var unknown = obstacle != null && (card == null || CardDef.Level < 1);
        MenuMode_Helpers.GetDamageSpriteAndColour(CardDef.GetAttackType(), out _, out var colourFrame);
        tile.Need<UIImage>("Image: Element").ShowElement(CardDef.GetAttackType());
        tile.Need<UIBorder>("Border: Main").Colour = unknown ? XUIMiniSquadCard.GetAsGrey(colourFrame) : colourFrame;
        tile.Need<UIImage>("Image: Card").VertexColour = unknown ? Colour.Black : Colour.White;
        tile.Need<UIBorder>("Border: Shade").SetDrawn(unknown);
        uiBorderOverlay.VertexColour = Colour.Black;
    }

    public void Update()
    {
        // A research that has run out is only over when the profile has raised the card, a step later.
        if (cards.HaveChanged || isUpgrading != (card?.UnderConstruction() == true))
            Refresh();
        if (isUpgrading)
            uiBorderOverlay.VertexColour =
                Colour.Lerp(Colour.Black, ColourOverlayPulse, Maths.PingPong((float)(Clock.Now / 2 % 2), 1));
    }

    public void CleanUp() => imageLoader.CleanUp();

    static string UnlockAt(int level) =>
        TextManager.Msg("TROOPS_Upgrade_Panel_UnlockAtLevel", ("<VALUE>", MenuMode_Helpers.FormatNumber(level)));

    /// <returns>Null if the next level can be researched.</returns>
    string? Obstacle() =>
        card == null ? UnlockAt(
            AttributeCardDefinition.BroughtAt(FriendlyIDs.Base(CardDef.FriendlyID), unlockBuildingFIDPrefix))
        : isUpgrading ? TextManager.Msg("TROOPS_Upgrade_Panel_Upgrading")
        : ProfileManager.Instance.AttributeLockedByRequirement(CardDef, out var level) ? UnlockAt(level)
        : CardDef.LevelUpCost is [] ? TextManager.Msg("TROOPS_Upgrade_Panel_MaxLevel")
        : null;
}
