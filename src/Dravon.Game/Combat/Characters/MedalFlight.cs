namespace Dravon;

/// <summary>Carries a medal along the arc on which it was thrown: swinging, and shrinking away as it falls.</summary>
public sealed class MedalFlight : Script, IPoolRecycleable
{
    const float Gravity = 16, Swing = 40, SwingsASecond = 2;

    /// <summary>Of the throw's speed over the ground: at the full one it would fill the picture.</summary>
    const float Reach = 0.4f;

    static readonly KeyCurve Size = KeyCurve.Parse("0:0.3 0.12:1.25 0.25:1 0.85:1 1.1:0");

    public Transform? Model;
    public Colour Tint = Colour.White;

    RewardMedal? medal;
    float age;

    protected override void OnCreated()
    {
        medal = Get<RewardMedal>();
        foreach (var renderer in Host.AllBelow<MeshRenderer>().Where(part => part.Get<UIElement>() == null))
            renderer.Material.Alive?.Set(MaterialProperties.TintColor, Tint);
    }

    protected override void OnLateStep()
    {
        age += Clock.Delta;
        var thrown = medal.Alive?.Velocity ?? Vector3.Zero;
        Transform.Position += ((thrown * Reach) with { Y = thrown.Y - Gravity * age }) * Clock.Delta;

        // It turns its face to the camera, which looks down too steeply to see one that stands upright.
        var facing = CameraManager.GetMainCamera().Alive?.Transform.Rotation ?? Quaternion.Identity;
        var swing = Quaternion.Euler(0, 180 + Swing * MathF.Sin(age * SwingsASecond * MathF.Tau), 0);
        Model.Alive?.SetLocal(Vector3.Zero, facing * swing, new Vector3(Size.At(age)));
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start() => age = 0;

    public void PoolObject_OnDestroy()
    {
    }
}
