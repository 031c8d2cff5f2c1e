/*
 * Carries an object's new active state, layer and tag, of which only those flagged count.
 */
namespace QOR.PrefabLinkInternals;

/// <summary>Changes to an object itself.</summary>
public readonly record struct ComponentGameObjectInfo(
    PrefabReferenceInfo Target, ComponentGameObjectFlags ComponentGameObjectFlags, int Layer, int TagStringReference)
{
    /// <summary>
    /// Null leaves the state alone; with both bits set, enabled wins.
    /// </summary>
    public bool? Active => ComponentGameObjectFlags.HasFlag(ComponentGameObjectFlags.HasActiveEnabled) ? true
        : ComponentGameObjectFlags.HasFlag(ComponentGameObjectFlags.HasActiveDisabled) ? false
        : null;
}
