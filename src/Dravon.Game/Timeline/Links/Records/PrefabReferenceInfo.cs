namespace QOR.PrefabLinkInternals;

/// <summary>The address of a target within a link's tree of copies.</summary>
/// <param name="PrefabLinkHash">The link whose copy holds it.</param>
/// <param name="PrefabGuid">Without a file id, the hash of its object's name.</param>
/// <param name="FileID">Its number in that copy's template, or 0.</param>
public readonly record struct PrefabReferenceInfo(int PrefabLinkHash, int PrefabGuid, int FileID);
