namespace Dravon;

/// <summary>The top of a figure's rig: knows its bones, and gives them their hit shapes.</summary>
public sealed class CharacterAvatarRoot : Script
{
    [Authored] bool validColliderSet;
    Dictionary<string, SceneObject>? colliderBoneMap;
    Dictionary<string, Transform>? childTransformMap;

    /// <summary>Its bones have their shapes; so have those of its copies.</summary>
    public bool ValidColliderSet => validColliderSet;

    public CharacterColliderSetup? GetCollidersHigh() => Get<CharacterColliderSets>().Alive?.CollidersHigh;

    public void SetupColliders()
    {
        if (GetCollidersHigh().Alive is not { } shapes)
            return;

        shapes.CopyToCharacter(Host, damageHandler: null);
        validColliderSet = true;
    }

    /// <summary>Hits on any bone go to this receiver from now on.</summary>
    public void UpdateDamageReceivers(DamageReceiver dmg)
    {
        if (!validColliderSet || GetCollidersHigh().Alive is not { } shapes)
            return;

        foreach (var bone in (colliderBoneMap ??= shapes.BuildColliderBoneMap(Host)).Values)
            bone.GetOrAdd<DamageHandlerCarrier>().DamageHandler = dmg;
    }

    /// <summary>Among what was there at the first call; of two with one name, the later.</summary>
    public Transform? FindBone(string boneID)
    {
        if (childTransformMap == null)
        {
            childTransformMap = [];
            foreach (var bone in Host.AllBelow<Transform>())
                childTransformMap[bone.Name] = bone;
        }

        return childTransformMap.GetValueOrDefault(boneID);
    }

    /// <summary>Hangs the loose pieces of the skin on their bones.</summary>
    public void ReparentObjects()
    {
        foreach (var piece in (Transform.Parent.Alive ?? Transform).Host.AllBelow<MoveObjectToRig>())
        {
            if (FindBone(piece.TargetBoneName).Alive is { } bone)
                piece.Transform.SetParent(bone);
        }
    }
}
