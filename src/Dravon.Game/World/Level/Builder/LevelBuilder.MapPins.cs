namespace Dravon;

// The pins that tell element and level of the buildings on the chosen route.
public sealed partial class LevelBuilder
{
    /// <summary>World units to a unit of the interface. The label's root allows for the definition itself.</summary>
    const float PinLabelScale = 0.08f;

    MapPin[] MapPins => QuadrantRoot.Alive?.AllBelow<MapPin>(inactive: false) ?? [];

    public void CreateMapPins()
    {
        RemoveMapPins();
        if (QuadrantRoot == null || Route is not { CurrentRoute: not null } route)
            return;

        foreach (var building in route.GetBuildingsToFight())
            CreateMapPin(building);

        Audio.Post("Hud/Map_Pins");
    }

    public void RemoveMapPins()
    {
        foreach (var pin in MapPins)
            Destroy(pin.Host);
    }

    void CreateMapPin(BuildingController building)
    {
        if (building.GetBuildingCardDefinition() is not { } definition || !definition.CanDisplayBuildingStats())
            return;

        var model = building.GetBuildingColour() switch
        {
            DamageElement.RED => "MapPin_Red",
            DamageElement.GREEN => "MapPin_Green",
            DamageElement.BLUE => "MapPin_Blue",
            DamageElement.PURPLE => "MapPin_Purple",
            DamageElement.YELLOW => "MapPin_Yellow",
            _ => null,
        };
        if (model == null || CreateIslandAssetInstance(model)?.GameObject.Alive is not { } pin)
            return;

        var label = pin.Below<UITextBlock>()!;
        (label.Scale, label.Text) = (new(PinLabelScale), $"{definition.Level}");
        pin.Get<MapPin>()!.SetDefaultHeight(MapPin.HeightOver(building));
        pin.Transform.SetParent(building.Transform.Parent);
        (pin.Transform.Position, pin.Transform.Rotation) = (building.Transform.Position, building.Transform.Rotation);
        pin.Active = true;
    }
}
