namespace Dravon;

/// <summary>A pin over a building that the route will attack. It drops in, then sways and faces the viewer.</summary>
public sealed class MapPin : UISelectable
{
    /// <summary>From its point to its top.</summary>
    public const float PinHeight = 12;

    const float MaxDropTime = 1, MaxDropHeight = 50;
    const float TwiddleTimeScalar = 50, TwiddleAngleScalar = 15;
    const float HeightFollow = 10;

    readonly List<Collider> colliders = [];
    Vector3 basePosWorld, basePosLocal, buildingPosLocal;
    float timer, twiddleAngle, defaultHeight, colliderMaxHeight;
    Camera? refCam;
    SceneObject? buildingObj;

    Vector3 Lift => Vector3.Up * MathF.Max(defaultHeight, colliderMaxHeight);

    /// <summary>From the building's ground to the pin's point.</summary>
    public static float HeightOver(BuildingController building) => building.IntactBounds.Size.Y + 1;

    public static Vector3 TopOver(BuildingController building) =>
        building.Transform.Position + Vector3.Up * (HeightOver(building) + PinHeight);

    public void SetDefaultHeight(float height) => defaultHeight = height;

    public Vector3 GetFinalPos() => basePosWorld + Lift;

    public GridCell? GetOwnerCell() => Host.Above<GridCell>();

    public SceneObject? GetBuildingObject()
    {
        if (buildingObj == null)
        {
            buildingObj = GetOwnerCell().Alive?.BuildingObj;
            buildingPosLocal = buildingObj.Alive?.Transform.LocalPosition ?? Vector3.Zero;
        }

        return buildingObj;
    }

    protected override void OnCreated()
    {
        (basePosWorld, basePosLocal) = (Transform.Position, Transform.LocalPosition);
        (timer, twiddleAngle) = (Rng.Range(0, 0.05f), Rng.Range(0, 30f));
    }

    protected override void OnLateStep()
    {
        var landed = (timer += Clock.Delta) >= MaxDropTime;
        var shift = landed
            ? Vector3.Zero
            : Vector3.Up * MaxDropHeight * EasingFunctions.BounceEaseIn(MaxDropTime - timer, 0, 1, MaxDropTime);
        if (GetBuildingObject().Alive is { } building)
        {
            UpdateColliderMaxHeight(building, maxOverSession: landed);
            if (landed)
                shift = building.Transform.LocalPosition - buildingPosLocal;
        }

        Transform.LocalPosition = basePosLocal + Lift + shift;
        FaceCamera();
    }

    /// <summary>Guards and guns can stand taller than their building.</summary>
    void UpdateColliderMaxHeight(SceneObject building, bool maxOverSession)
    {
        if (building.Below<AIBrain>() == null)
            return;

        var top = maxOverSession ? colliderMaxHeight : 0;
        colliders.Clear();
        building.AllBelow(colliders, inactive: false);
        foreach (var collider in colliders)
            top = MathF.Max(top, collider.Bounds.Max.Y - building.Transform.Position.Y);

        colliderMaxHeight = Maths.Lerp(colliderMaxHeight, top, Clock.Delta * HeightFollow);
    }

    void FaceCamera()
    {
        refCam = refCam.Alive ?? (MenuController.GetMode() == MenuModes.RBaseEditor
            ? UIGame.Instance.Camera3D
            : MenuController.GetMap3DCamera());
        if (refCam == null)
            return;

        twiddleAngle = (twiddleAngle + Clock.Delta * TwiddleTimeScalar) % 360;
        var away = Transform.Position - refCam.Transform.Position;
        Transform.EulerAngles =
            Vector3.Up * (away.Heading + MathF.Sin(twiddleAngle * Maths.DegToRad) * TwiddleAngleScalar);
    }
}
