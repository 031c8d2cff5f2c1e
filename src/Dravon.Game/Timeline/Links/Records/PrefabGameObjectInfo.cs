namespace QOR.PrefabLinkInternals;

/// <summary>An object of which a copy is put below the target.</summary>
public readonly record struct PrefabGameObjectInfo(PrefabReferenceInfo Target, SceneObject? GameObject);
