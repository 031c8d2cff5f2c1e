namespace Dravon;

/// <summary>Keeps a model as deep as it is wide, however the interface above it is scaled.</summary>
public sealed class UI3DUniformScaler : Script
{
    protected override void OnStep()
    {
        var world = Transform.WorldScale;
        if (world.X != 0 && world.Z != 0 && !Maths.Near(world.X, world.Z))
            Transform.LocalScale *= new Vector3(1, 1, world.X / world.Z);
    }
}
