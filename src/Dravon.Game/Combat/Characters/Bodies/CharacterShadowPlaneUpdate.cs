namespace Dravon;

/// <summary>Keeps a shadow plane on the ground under the hips of the character that is its parent.</summary>
public sealed class CharacterShadowPlaneUpdate : Script
{
    const float Lift = 0.05f;

    Transform? parentCharacter, parentCharacterRootBone;

    protected override void OnStarted()
    {
        parentCharacter = Transform.Parent.Alive?.Get<CharController>().Alive?.Transform;
        parentCharacterRootBone = Helper.FindInChildren(parentCharacter, "Root");
    }

    protected override void OnStep()
    {
        if (parentCharacterRootBone != null)
            Transform.Position = parentCharacterRootBone.Position with { Y = parentCharacter!.Position.Y + Lift };
    }
}
