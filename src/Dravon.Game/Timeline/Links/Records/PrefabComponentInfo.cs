namespace QOR.PrefabLinkInternals;

/// <summary>
/// A component that overrides change, or with <paramref name="Create"/> one that is added beside the target.
/// </summary>
public readonly record struct PrefabComponentInfo(PrefabReferenceInfo Target, int TypeReference, bool Create);
