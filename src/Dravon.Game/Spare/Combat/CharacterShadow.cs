/*
 * Writes a radius once and a centre at each step into the shadow plane's material. The side given
 * by the subclass ends the property names, so left and right can share one plane without
 * overwriting each other.
 */
namespace Dravon;

/// <summary>Tells a shadow plane where one of its two round shadows falls.</summary>
public abstract class CharacterShadow(string side) : Script
{
    const float Lift = 0.1f;

    public SceneObject? ShadowPlane;
    public float ObjectRadius = 1;

    /// <summary>
    /// For "Left" this is "_CenterLeft".
    /// </summary>
    readonly int centreID = Shader.Id($"_Center{side}");
    Material? sarMaterial;

    protected override void OnStarted()
    {
        sarMaterial = ShadowPlane.Alive?.Get<Renderer>().Alive?.Material;
        sarMaterial.Alive?.Set($"_Radius{side}", ObjectRadius);
    }

    /// <summary>
    /// The centre lies 0.1 above this object's position.
    /// </summary>
    protected override void OnStep() =>
        sarMaterial.Alive?.Set(centreID, new Vector4(Transform.Position + Vector3.Up * Lift, 0));
}

public sealed class CharacterShadowLeft() : CharacterShadow("Left");

public sealed class CharacterShadowRight() : CharacterShadow("Right");
