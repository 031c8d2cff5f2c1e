/*
 * Tells which parts of a ComponentGameObjectInfo count, as bits that combine: layer and tag
 * together give 12.
 */
namespace QOR.PrefabLinkInternals;

[Flags]
public enum ComponentGameObjectFlags
{
    HasActiveEnabled = 1,
    HasActiveDisabled = 2,
    HasLayer = 4,
    HasTag = 8,
}
