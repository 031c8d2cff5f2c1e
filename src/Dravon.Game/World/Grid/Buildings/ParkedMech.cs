namespace Dravon;

/// <summary>Shows the headquarters' mech at home. In a raid it stays hidden until its turn in the fight.</summary>
public sealed class ParkedMech : Script
{
    /// <summary>Set once it has loaded, and so has something to give back.</summary>
    IGameAssetFactory? loadedFrom;

    protected override void OnStarted()
    {
        var builder = LevelBuilder.Instance;
        if (!builder.IsEditorLevel() || builder.GetIslandType() != LevelBuilder.IslandType.Local)
            return;

        var mech = Host.Above<BuildingController>().Alive?.ActiveCard?.AssignedFIDs?.FirstOrDefault(DefenceSlots.IsMech);
        if (DefenceChoice.Definition(mech)?.ModelAssetKey is { } key && GameAssetManager.Instance.GetAssetFactory(key) is { } factory)
            factory.Load(_ => Park(factory));
    }

    protected override void OnDestroyed() => loadedFrom?.Unload(null);

    void Park(IGameAssetFactory factory)
    {
        if (this == null)
        {
            factory.Unload(null);
            return;
        }

        loadedFrom = factory;
        if (factory.InstantiateDisabled()?.GameObject.Alive is not { } model)
            return;

        Helper.SetParentLocal(model, Transform);
        model.Active = true;
    }
}
