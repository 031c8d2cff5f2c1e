namespace Dravon;

/// <summary>Binds a skinned prop to the bones of a character.</summary>
public sealed class RemapPropToRig : Script
{
    /// <summary>Its skinned mesh lists the character's bones.</summary>
    public SceneObject? TargetRigMesh;

    protected override void OnStarted() => DoRemap();

    public void DoRemap()
    {
        if (Get<SkinnedRenderer>().Alive is not { } prop)
            return;

        var count = prop.Bones.Length;
        CharacterManager.RemapSkinParts(prop, TargetRigMesh.Alive?.Get<SkinnedRenderer>());
        Array.Resize(ref prop.Bones, count);
    }
}
