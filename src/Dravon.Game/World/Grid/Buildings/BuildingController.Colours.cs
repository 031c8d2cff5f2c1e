using static Dravon.DravonGameController;

namespace Dravon;

public sealed partial class BuildingController
{
    const string PlacementMaterial = "ATL_Placements01";

    /// <summary>How much wider than a building of three cells it is. Its ring lies on its forecourt, as others do.</summary>
    const float HeadquartersRing = 1.6f;

    SceneObject? boosterEffect, mapBoosterEffect;
    SceneObject? mapBoosterTemplate;
    bool doneBoostEffects;

    static GameMode CombatMode => DravonGameController.Instance.GetMode();

    public bool IsFlakCannon =>
        GetBuildingCardDefinition()?.BaseDefinition().FriendlyID.HasPrefix(BuildingCardDefinition.FlakCannon) == true;

    /// <summary>Its element: that of its machine or its hired crew, if it has one.</summary>
    public DamageElement GetBuildingColour()
    {
        if (ActiveCard is not { } card || GetBuildingCardDefinition() is not { } definition)
            return DamageElement.Undefined;

        var hired = definition.IsHeadquarters
            ? AttackTypeOf(card, AttributeCardDefinition.Mech, AttributeCardDefinition.Boss, AttributeCardDefinition.Crew)
            : definition.IsVehicleBunker() ? AttackTypeOf(card, AttributeCardDefinition.Vehicle)
            : null;
        return hired == null ? card.Element() : DamageElementNames.FromName(hired);
    }

    /// <summary>The element of the building itself, whoever is hired for it.</summary>
    public string GetBuildingColourElement() => ActiveCard?.Element().ColourName ?? "";

    /// <summary>Shows outside a fight whether it is boosted.</summary>
    /// <returns>False while it has no model.</returns>
    public bool RefreshBoosterEffects()
    {
        if (CombatMode is not (GameMode.None or GameMode.Tutorial or GameMode.Editor))
        {
            ShowMapBoosterEffect(null);
            return true;
        }

        if (Host.Below<MeshRenderer>() == null)
            return false;

        var active = GetActiveBuffs();
        var overloaded = IsOverloaded(ActiveCard) || active.Exists(buff => buff.Overloaded);
        var key = $"MapBuilding{(overloaded ? "Overload" : "Boosted")}{(GetBuildingHexCount() == 1 ? 1 : 3)}";
        ShowMapBoosterEffect(active.Count == 0 && !overloaded ? null : Resources.Alive?.GetBuildingVFXPrefab(key));
        PaintPlacement(overloaded);
        SetFlakCannonEffects();
        return true;
    }

    /// <summary>Shows in a fight whether it is boosted, until it is beaten.</summary>
    public void SetBoostEffects()
    {
        SetFlakCannonEffects();
        var active = GetActiveBuffs();
        if (active.Count == 0)
            return;

        var overloaded = active.Exists(buff => buff.Overloaded);
        var template = Resources.Alive?.GetBuildingVFXPrefab(overloaded ? "BuildingOverload" : "BuildingBoosted");
        GetIntactInitialPosRotWorld(out var position, out var rotation);
        Destroy(boosterEffect);
        boosterEffect = template.Alive?.Copy(position, rotation, Host);
        if (overloaded)
            PaintPlacement(overloaded: true);
    }

    /// <summary>Gives a flak cannon the colour of its boost.</summary>
    /// <returns>False while its model is not complete.</returns>
    public bool SetFlakCannonEffects()
    {
        if (!IsFlakCannon || ActiveCard is not { } card
            || GetBuildingCardDefinition()?.GetBoost(card.ChosenBoost) is null)
            return true;

        var swaps = Host.AllBelow<MaterialColorTintSwap>();
        if (swaps.Length < 2)
            return false;

        foreach (var swap in swaps)
            swap.SetColourFromStringAttribute(card.Element().ColourName);

        return true;
    }

    /// <summary>Of the first kind that it has. Higher levels of a machine may leave their colour to level 0.</summary>
    static string? AttackTypeOf(MetaCard card, params ReadOnlySpan<string> kinds)
    {
        var definitions = CardDefinitionManager.Instance;
        foreach (var kind in kinds)
        {
            var defender = (card.AssignedFIDs ?? [])
                .Select(definitions.CardDefinition<AttributeCardDefinition>)
                .FirstOrDefault(attribute => attribute?.FriendlyID.HasPrefix(kind) == true);
            if (FriendlyIDs.Or(defender?.AttackType, defender?.LevelZeroCard()?.AttackType) is { Length: > 0 } element)
                return element;
        }

        return null;
    }

    void ShowElement() =>
        Get<MaterialColorTintMessage>().Alive?.SetElement(ActiveCard?.Element() ?? DamageElement.Undefined);

    /// <summary>An effect that is already showing plays on: every move of any building comes by here.</summary>
    void ShowMapBoosterEffect(SceneObject? template)
    {
        if (template == mapBoosterTemplate)
            return;

        Destroy(mapBoosterEffect);
        (mapBoosterTemplate, mapBoosterEffect) = (template, template.Alive?.Copy(Host));
        mapBoosterEffect.Alive?.Transform.SetLocal(
            Vector3.Zero, Quaternion.Identity, new Vector3(IsHeadquarters ? HeadquartersRing : 1));
    }

    void PaintPlacement(bool overloaded)
    {
        var name = overloaded ? $"{PlacementMaterial}_Overload_mat" : $"{PlacementMaterial}_mat";
        if (Resources.Alive?.GetReferencedMaterial(name).Alive is not { } material)
            return;

        foreach (var renderer in Host.AllBelow<MeshRenderer>())
        {
            if (renderer.SharedMaterial.Alive?.Name.HasPrefix(PlacementMaterial) == true)
                renderer.SharedMaterial = material;
        }
    }
}
