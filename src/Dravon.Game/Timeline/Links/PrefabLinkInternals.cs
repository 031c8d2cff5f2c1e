namespace QOR.PrefabLinkInternals;

/// <summary>The address of a target within a link's tree of copies.</summary>
/// <param name="PrefabLinkHash">The link whose copy holds it.</param>
/// <param name="PrefabGuid">Without a file id, the hash of its object's name.</param>
/// <param name="FileID">Its number in that copy's template, or 0.</param>
public readonly record struct PrefabReferenceInfo(int PrefabLinkHash, int PrefabGuid, int FileID);

/// <summary>A component that overrides change, or with <paramref name="Create"/> one that is added beside the target.</summary>
public readonly record struct PrefabComponentInfo(PrefabReferenceInfo Target, int TypeReference, bool Create);

/// <summary>One member's new value: a number itself, else its place in the link's stream or references.</summary>
public readonly record struct ComponentMemberInfo(int ComponentIndex, int PropertyPathReference, int ValueData);

[Flags]
public enum ComponentGameObjectFlags
{
    HasActiveEnabled = 1,
    HasActiveDisabled = 2,
    HasLayer = 4,
    HasTag = 8,
}

/// <summary>Changes to an object itself.</summary>
public readonly record struct ComponentGameObjectInfo(
    PrefabReferenceInfo Target, ComponentGameObjectFlags ComponentGameObjectFlags, int Layer, int TagStringReference)
{
    public bool? Active => ComponentGameObjectFlags.HasFlag(ComponentGameObjectFlags.HasActiveEnabled) ? true
        : ComponentGameObjectFlags.HasFlag(ComponentGameObjectFlags.HasActiveDisabled) ? false
        : null;
}

/// <summary>An object of which a copy is put below the target.</summary>
public readonly record struct PrefabGameObjectInfo(PrefabReferenceInfo Target, SceneObject? GameObject);

/// <summary>A value that points into a link's copy, as it lies in the stream.</summary>
/// <param name="ObjectType">The hash of the component's class name; 0 means the link itself.</param>
/// <param name="ObjectLink">That link's place among the references.</param>
public readonly record struct ObjectReference(PrefabReferenceInfo Target, int ObjectType, int ObjectLink)
{
    public EngineObject? GetObject(Type valueType, PrefabLink? link)
    {
        if (ObjectType == 0 || link == null)
            return link;

        link.Initialise();
        var found = link.GetComponentFromPrefabInfo(Target);
        if (found == null || valueType == typeof(SceneObject))
            return found.Alive?.Host;

        return valueType.IsInstanceOfType(found) ? found : found.Host.Get(valueType);
    }
}
