namespace Dravon;

/// <summary>A building's turning model on a dialog's stage, in the colour of its boost and with a bunker's troop.</summary>
public sealed class BuildingPortrait
{
    const float Scale = 15;

    static readonly Vector3 Position = new(0, -10, 180);

    readonly UIBuildingIcon buildingIcon;
    readonly UIBuildingIcon? attachedIcon;

    /// <param name="level">The card's own definition, or that of its next level.</param>
    public BuildingPortrait(MetaCard card, BuildingCardDefinition level, SceneObject stage)
    {
        buildingIcon = new(level.IconAssetKey(), stage, Scale, level.ModelSize, Position, rotate: true, layer: -1);
        if (level.GetBoosts(card) is [var boost, ..])
            buildingIcon.Tint(boost.Buff);

        if (level.BuildingSubType == BuildingCardDefinition.BuildingSubTypeBunker && card.AssignedFIDs is [var troop, ..]
            && CardDefinitionManager.Instance.CardDefinition<AttributeCardDefinition>(troop)?.ModelAssetKey is { } model)
        {
            // Each model fills its element, so the troop has a smaller one, and stands nearer.
            var corner = stage.Transform.Parent!.Host.Need("Image:Attached");
            attachedIcon = new(model, corner, Scale, level.ModelSize, Position, rotate: true, layer: -1);
        }
    }

    public void Tint(string boost) => buildingIcon.Tint(boost);

    public void Release()
    {
        buildingIcon.Release();
        attachedIcon?.Release();
    }
}
