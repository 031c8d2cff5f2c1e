/*
 * Fills the card of figures when the label enters Info mode, and keeps it at the right height
 * afterwards. InfoBegin measures the building, attaches the grid and writes each text and figure
 * once, so later changes to the building do not show until the mode begins again. InfoUpdate only
 * moves the card, using the height measured at the start. The Show methods hide whatever has
 * nothing to tell.
 */
namespace Dravon;

// The card with a building's name, level, damage and health, for those who size an island up.
public sealed partial class ResourceItem
{
    /// <summary>The player has asked for it, and in a high window the whole island is far away.</summary>
    const float LeastInfoScale = 0.75f;

    /// <summary>
    /// Kept from InfoBegin, because measuring walks through all colliders of the building and
    /// InfoUpdate needs the height in every step.
    /// </summary>
    float infoCanvasMaxColliderHeight = DefaultCanvasOffset;
    GridCell? infoCell;

    /// <summary>Over the building's pin if it has one, else at the given height.</summary>
    public float GetInfoCanvasOffset(float defaultHeight) => infoCell.Alive?.Host.Below<MapPin>().Alive is { } pin
        ? pin.GetFinalPos().Y - Transform.Position.Y + MapPin.PinHeight
        : defaultHeight;

    /// <summary>
    /// Leaves one unit of air above the highest collider: a building 4 high gives 5. A height of 0,
    /// which also stands for no building, gives the default of 3.
    /// </summary>
    public float GetBuildingMaxColliderHeight() =>
        GetBuildingHeight() is > 0 and var height ? height + 1 : DefaultCanvasOffset;

    void InfoBegin()
    {
        // Must be set before the grid is attached, since GetInfoCanvasOffset looks for the pin
        // through this cell.
        infoCell = GridCell.GetGridCell(Host);
        infoCanvasMaxColliderHeight = GetBuildingMaxColliderHeight();
        var info = AttachCanvasDrawer<UIGrid>("Grid:Info", GetInfoCanvasOffset(infoCanvasMaxColliderHeight)).Alive?.Host;
        // Without a building card the grid is attached but not filled, and the mode stays Info.
        if (info == null || GetCard() is not { } card || BuildingCardDefinition.Definition(card) is not { } building)
            return;

        // This also decides on health further down: a building without a level passes 0 there,
        // which hides that figure.
        var hasLevel = building.CanDisplayInBuildPanel()
            && building.BuildingType != BuildingCardDefinition.BuildingTypeDecoration;
        info.Need<UITextBlock>("TextBlock:Title").Text = TextManager.Msg(building.Name);
        var level = info.Need<UITextBlock>("TextBlock:Level");
        level.SetShown(hasLevel);
        if (hasLevel)
            level.Text = LevelLine(card, building);

        var island = MissionManager.GetIslandCards()!;
        // Damage is worked out only for defences and headquarters; other buildings pass the empty
        // figure on to both the damage and the defenders.
        var fights = building.BuildingType == BuildingCardDefinition.BuildingTypeDefence || building.IsHeadquarters;
        var damage = fights ? island.CalculateBuildingDPS(card) : BuildingFigure.None;
        MenuMode_Helpers.GetDamageSpriteAndColour(damage.Element, out var element, out _);
        ShowFigure(info.Need<UIGrid>("Grid:Info1"), element, damage.Value);
        ShowDefenders(info.Need<UIStackPanel>("StackPanel:Defenders"), [.. IslandCards.DefendersOf(card)], damage);
        ShowFigure(info.Need<UIGrid>("Grid:Info2"), "Icon_HP", hasLevel ? island.CalculateBuildingHP(card).Value : 0);
    }

    /// <summary>
    /// The pin's position is read anew each step, so the card follows it. Only the height used
    /// without a pin is fixed.
    /// </summary>
    void InfoUpdate() => canvasDrawer.Alive?.Offset = Vector3.Up * GetInfoCanvasOffset(infoCanvasMaxColliderHeight);

    /// <returns>0 for what is no building.</returns>
    float GetBuildingHeight() => GridCell.GetGridCell(Host).Alive?.BuildingController.Alive is { } building
        ? building.Host.AllBelow<Collider>().Select(shape => shape.Bounds.Max.Y - Transform.Position.Y).Append(0).Max()
        : 0;

    /// <summary>A booster tells what it does instead.</summary>
    static string LevelLine(MetaCard card, BuildingCardDefinition building) =>
        building.BuildingSubType == BuildingCardDefinition.BuildingSubTypeBooster && building.GetBoosts(card) is [var boost, ..]
            ? TextManager.Msg($"BUFFDESC_{boost.Buff}", ("<VALUE>", $"{boost.Strength}"))
            : TextManager.Msg("CONTEXTPANEL_Level", building.Level);

    /// <summary>Their emblems, unless the one before the damage says it all.</summary>
    static void ShowDefenders(UIStackPanel row, DamageElement[] elements, BuildingFigure damage)
    {
        // Beside a damage figure, which has an element icon of its own, the row needs at least two
        // elements; without damage one is enough. With damage 40 and one defender the row is
        // hidden, and with two it shows.
        row.SetShown(elements.Length > (damage.Value > 0 ? 1 : 0));
        // The row has a fixed set of images, filled from the first. With two elements, places 0
        // and 1 show and the rest are hidden; elements beyond the last image are not drawn.
        foreach (var (place, emblem) in row.Host.AllBelow<UIImage>().Index())
        {
            emblem.SetShown(place < elements.Length);
            if (place < elements.Length)
                emblem.ShowElement(elements[place]);
        }
    }

    static void ShowFigure(UIGrid figure, string sprite, float value)
    {
        // A value of 0 or less hides the whole grid, icon included, so callers pass 0 for a figure
        // that does not apply.
        figure.SetShown(value > 0);
        if (value <= 0)
            return;

        figure.Host.Need<UIImage>("Image:Icon").AtlasSprite = sprite;
        // Rounded before the cast, which alone would cut 99.6 to 99 where this gives 100.
        figure.Host.Need<UITextBlock>("TextBlock:Value").Text =
            MenuMode_Helpers.FormatNumber((int)MathF.Round(value));
    }
}
