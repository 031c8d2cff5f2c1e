/*
 * Ties the bone and value slots of a clip set to live transforms and component members below one
 * object, and writes finished poses into them. The constructor looks up both kinds and records
 * their rest state; later FollowSkeleton repeats the search for bones alone. Arrays run parallel
 * to the set: slot i of bones, Rest.Bones and a mask mean Set.Bones[i]. Version tells holders of a
 * mask that the bones behind it may have changed.
 */
namespace Dravon.Engine;

/// <summary>The real bones and members that a clip set means below one object.</summary>
sealed class Rig
{
    const int StepsBetweenSearches = 15;

    readonly SceneObject owner;
    readonly Transform?[] bones;
    readonly (Component Target, Action<object, float> Set)?[] members;
    readonly Dictionary<Transform, BonePose> restOfBone;
    bool skeletonless;

    /// <param name="restOfBone">Kept by the owner for life: when its clips change, the bones are in mid-pose.</param>
    public Rig(ClipSet set, SceneObject owner, Dictionary<Transform, BonePose> restOfBone)
    {
        (Set, this.owner, this.restOfBone) = (set, owner, restOfBone);
        bones = new Transform?[set.Bones.Length];
        members = new (Component, Action<object, float>)?[set.Values.Length];
        // Must come before the searches, which write into Rest.
        Rest = new Pose(set);
        FindBones();
        for (var i = 0; i < members.Length; i++)
            FindMember(i);
    }

    public ClipSet Set { get; }

    /// <summary>Everything as it was before any clip touched it.</summary>
    public Pose Rest { get; }

    /// <summary>Grows each time the bones are searched.</summary>
    public int Version { get; private set; }

    public Transform? Bone(string name)
    {
        for (var i = 0; i < bones.Length; i++)
        {
            if (Set.Bones[i].Name == name)
                return bones[i].Alive;
        }

        // Null also stands for a known bone that was not found or is gone.
        return null;
    }

    /// <summary>Marks the bones of these names and all below them.</summary>
    public bool[] Mask(string[] tops)
    {
        var marked = new bool[bones.Length];
        foreach (var top in tops)
        {
            if (owner.Below(top).Alive is not { Transform: var root })
                continue;

            for (var i = 0; i < bones.Length; i++)
                marked[i] |= bones[i].Alive?.IsBelow(root) == true;
        }

        return marked;
    }

    public void FindBones()
    {
        // A key cannot be a null reference, so this comparison catches destroyed bones. Dictionary
        // allows removal while it is enumerated.
        foreach (var (bone, _) in restOfBone)
        {
            if (bone == null)
                restOfBone.Remove(bone!);
        }

        skeletonless = bones.Length > 0;
        for (var i = 0; i < bones.Length; i++)
        {
            var bone = bones[i] = owner.Below(Set.Bones[i].Name).Alive?.Transform;
            // TryAdd keeps the first record: on a later search the bone may be in mid-pose, and
            // reading it again would make that its rest.
            if (bone != null)
                restOfBone.TryAdd(bone, BonePose.Of(bone));
            Rest.Bones[i] = bone == null ? BonePose.Unmoved : restOfBone[bone];
            skeletonless &= bone == null;
        }

        Version++;
    }

    /// <summary>A skeleton may be built, or replaced by another, after its animator.</summary>
    public void FollowSkeleton()
    {
        // Without any bone, a search comes every 15th frame. With some, only the loss of one
        // starts it; ReferenceEquals leaves out slots that were never filled.
        var lost = skeletonless && Clock.Frame % StepsBetweenSearches == 0;
        foreach (var bone in bones)
            lost |= !ReferenceEquals(bone, null) && bone.Gone;
        if (lost)
            FindBones();
    }

    public void Write(Pose pose)
    {
        for (var i = 0; i < bones.Length; i++)
        {
            if (bones[i].Alive is not { } bone)
                continue;

            ref readonly var posed = ref pose.Bones[i];
            // A channel that the set does not move keeps the bone's present value, so other code
            // can drive it.
            var (_, moves, turns, scales) = Set.Bones[i];
            bone.SetLocal(
                moves ? posed.Position : bone.LocalPosition,
                turns ? posed.Rotation : bone.LocalRotation,
                scales ? posed.Scale : bone.LocalScale);
        }

        for (var i = 0; i < members.Length; i++)
        {
            // The pattern fails for an empty slot; the second test drops a component that has gone
            // since.
            if (members[i] is var (target, set) && target != null)
                set(target, pose.Values[i]);
        }
    }

    void FindMember(int index)
    {
        var (member, type, path) = Set.Values[index];
        if (type == null)
            return;

        // The exact path goes first, then a search below the owner.
        var holder = path.Length == 0 ? owner : owner.AtPath(path).Alive ?? owner.Below(path);
        var target = type == typeof(Transform) ? holder.Alive?.Transform : holder.Alive?.Get(type);
        if (target == null || MemberTable.Path(type, member) is not { } accessor)
        {
            Log.Warn($"{owner}: a clip moves {type.Name}.{member} of \"{path}\", which is not there.");
            return;
        }

        if (accessor.Type == typeof(bool) && accessor.Setter<bool>() is { } setSwitch)
        {
            // Curves carry numbers, so a switch is on above one half: 0.5 is off, 0.6 is on. Its
            // rest is kept as 1 or 0 to blend like the others.
            members[index] = (target, (on, value) => setSwitch(on, value > 0.5f));
            Rest.Values[index] = accessor.Get(target) is true ? 1 : 0;
        }
        else if (accessor.Setter<float>() is { } set)
        {
            members[index] = (target, set);
            Rest.Values[index] = accessor.Get(target) as float? ?? 0;
        }
    }
}
