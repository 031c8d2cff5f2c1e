namespace Dravon;

/// <summary>The hit shapes, weights and joints of one build of body, each on a child named after its bone.</summary>
public sealed class CharacterColliderSetup : Script
{
    public List<ColliderPart> Colliders = [];

    /// <summary>The copy on the other object, which is made if there is none of its class.</summary>
    public static T CopyComponent<T>(T from, SceneObject to) where T : Component
    {
        var copy = (T)Helper.GetOrAddComponent(to, from.GetType());
        copy.CopyFrom(from);
        return copy;
    }

    /// <summary>Shapes, bodies and joints. Bones that the figure lacks are left out.</summary>
    public void CopyToCharacter(SceneObject destObject, DamageReceiver? damageHandler)
    {
        CopyCollisionComponentsToCharacter(destObject, addCharacterBoneCollider: true, damageHandler);
        CopyRigidBodyComponentsToCharacter(destObject);
        CopyCharacterJointComponentsToCharacter(destObject);
    }

    public void CopyCollisionComponentsToCharacter(
        SceneObject destObject, bool addCharacterBoneCollider, DamageReceiver? damageHandler)
    {
        foreach (var (part, bone) in PartsOn(destObject))
        {
            CopyComponent(part.Collider!, bone);
            if (!addCharacterBoneCollider)
                continue;

            bone.GetOrAdd<CharacterBoneCollider>();
            bone.GetOrAdd<DamageHandlerCarrier>().DamageHandler = damageHandler ?? new DamageReceiver();
        }
    }

    /// <summary>They follow the animation until a ragdoll takes over.</summary>
    public void CopyRigidBodyComponentsToCharacter(SceneObject destObject)
    {
        foreach (var (part, bone) in PartsOn(destObject))
        {
            if (part.Collider!.Get<Body>().Alive is { } body)
                CopyComponent(body, bone).IsKinematic = true;
        }
    }

    public void CopyCharacterJointComponentsToCharacter(SceneObject destObject)
    {
        foreach (var (part, bone) in PartsOn(destObject))
        {
            if (part.JointParentRigidBodyName.Length > 0 && part.Collider!.Get<SwingJoint>().Alive is { } joint
                && destObject.Below(part.JointParentRigidBodyName).Alive is { } above)
                CopyComponent(joint, bone).ConnectedBody = above.Get<Body>();
        }
    }

    /// <summary>The figure's bones that have a shape here, by name.</summary>
    public Dictionary<string, SceneObject> BuildColliderBoneMap(SceneObject go) =>
        PartsOn(go).DistinctBy(pair => pair.Part.BoneName).ToDictionary(pair => pair.Part.BoneName, pair => pair.Bone);

    IEnumerable<(ColliderPart Part, SceneObject Bone)> PartsOn(SceneObject figure)
    {
        foreach (var part in Colliders)
        {
            if (part.Collider != null && figure.Below(part.BoneName).Alive is { } bone)
                yield return (part, bone);
        }
    }

    /// <summary>The shape of one bone.</summary>
    public sealed class ColliderPart
    {
        public Collider? Collider;
        public string BoneName = "";

        /// <summary>The bone that its joint hangs on; empty for the one that carries all others.</summary>
        public string JointParentRigidBodyName = "";
    }
}
