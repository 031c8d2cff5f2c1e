namespace Dravon;

public sealed partial class LevelBuilder
{
    public delegate void ReloadAssetDelUnload();

    public delegate void ReloadAssetDelLoad();

    /// <summary>By friendly id, or by ground code.</summary>
    readonly Dictionary<string, IGameAssetFactory> islandAssets = [];

    List<IslandAssetKey> islandAssetKeys = [];

    public static IGameAssetFactory? FactoryOf(string assetKey) => GameAssetManager.Instance.GetAssetFactory(assetKey);

    /// <summary>Swaps the loaded assets for those of this island. What both islands need stays in memory.</summary>
    public Steps LoadIslandAssets(IslandCards islandCards, bool isEditorLevel)
    {
        if (!isEditorLevel && !RouteFits(islandCards))
            ClearRoute();

        var wanted = islandCards.GetIslandAssetKeys(RestrictingRoute(isEditorLevel));
        var dropped = islandAssetKeys.Except(wanted, IslandAssetKeyComparer.Instance).ToList();
        foreach (var key in dropped)
            yield return Wait.For(RemoveIslandAsset(key));
        if (dropped.Count > 0)
            yield return Wait.For(Core.UnloadUnusedAssets());

        // The lists follow each step, so that a load which is cut short leaves nothing unaccounted for.
        foreach (var key in wanted.Except(islandAssetKeys, IslandAssetKeyComparer.Instance).ToList())
            yield return Wait.For(AddIslandAsset(key));
    }

    /// <summary>Loads the obstacles that have come with new land, before it is shown.</summary>
    public Steps LoadObstacles(IslandCards islandCards)
    {
        foreach (var key in islandCards.ObstacleKeys())
            yield return Wait.For(AddIslandAsset(key));
    }

    /// <param name="del">Hears whether the load failed.</param>
    public void AddIslandAsset(string friendlyID, string assetKey, Action<bool>? del)
    {
        if (FactoryOf(assetKey) is not { } factory)
        {
            del?.Invoke(true);
            return;
        }

        var key = new IslandAssetKey(friendlyID, assetKey);
        var askedBefore = islandAssetKeys.Contains(key);
        if (askedBefore && IsIslandAssetLoaded(friendlyID))
        {
            del?.Invoke(false);
            return;
        }

        if (!askedBefore)
            islandAssetKeys.Add(key);
        factory.Load(error =>
        {
            if (islandAssetKeys.Contains(key))
                islandAssets[friendlyID] = factory;
            if (askedBefore)
                factory.Unload(null); // the first request, which had not ended yet, holds it
            del?.Invoke(error);
        });
    }

    public bool IsIslandAssetLoaded(string friendlyID) => islandAssets.ContainsKey(friendlyID);

    /// <returns>An inactive instance; null if the asset was not loaded for this island.</returns>
    public IGameAssetInstance? CreateIslandAssetInstance(string friendlyID) =>
        islandAssets.GetValueOrDefault(friendlyID)?.InstantiateDisabled();

    /// <summary>
    /// Swaps the decoration of one type for the one that the conditions choose, while the island is on show.
    /// </summary>
    public Steps ReloadAssetAsync(
        IslandCards? islandCards, string requiredDecorationTypeID, string islandCondition, string lightingCondition,
        string vipCondition, ReloadAssetDelUnload? unloadDel, ReloadAssetDelLoad? loadDel)
    {
        if (islandCards == null || FindIslandDecorationByTypeID(requiredDecorationTypeID) is not { } current)
            yield break;

        var keys = islandCards.GetIslandAssetKeysIslandDecorations(
            requiredDecorationTypeID, islandCondition, lightingCondition, vipCondition, []);
        if (keys.Count == 0)
            yield break;

        unloadDel?.Invoke();
        if (islandAssetKeys.Find(key => key.Key == current.FriendlyID) is { } old)
            yield return Wait.For(RemoveIslandAsset(old));
        foreach (var key in keys)
            yield return Wait.For(AddIslandAsset(key));
        loadDel?.Invoke();
    }

    Steps AddIslandAsset(IslandAssetKey key)
    {
        yield return Wait.For(Packaged.ReadAhead(key.Value.Split(':')[^1], Packaged.Room));
        yield return Packaged.Room;

        var done = false;
        AddIslandAsset(key.Key, key.Value, _ => done = true);
        yield return Wait.While(() => !done);
    }

    Steps RemoveIslandAsset(IslandAssetKey key)
    {
        var done = false;
        islandAssetKeys.Remove(key);
        islandAssets.Remove(key.Key);
        FactoryOf(key.Value)!.Unload(_ => done = true);
        yield return Wait.While(() => !done);
    }

    /// <summary>An instance of a loaded asset, still inactive, at the origin of its parent.</summary>
    SceneObject? CreatePiece(string friendlyID, Transform parent, bool requiresScaling)
    {
        if (CreateIslandAssetInstance(friendlyID)?.GameObject.Alive is not { } piece)
            return null;

        piece.Transform.SetParent(parent, keepWorld: false);
        (piece.Transform.LocalPosition, piece.Transform.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        if (requiresScaling)
            piece.Transform.LocalScale = new Vector3(IslandScalar());
        foreach (var link in piece.AllBelow<PrefabLink>())
            link.Initialise();
        return piece;
    }

    SceneObject? CreateDecoration(string typeID, string? fallbackFriendlyID, SceneObject? parent)
    {
        if (parent == null || FindIslandDecorationByTypeID(typeID, fallbackFriendlyID) is not { } decoration
            || CreatePiece(decoration.FriendlyID, parent.Transform, decoration.RequiresScaling).Alive is not { } piece)
            return null;

        IslandDetail.ShowBelow(piece, near: !editorLevel);
        piece.Active = true;
        return piece;
    }
}
