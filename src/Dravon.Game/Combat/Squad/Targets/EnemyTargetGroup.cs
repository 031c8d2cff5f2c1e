using AliveState = Dravon.DravonGameController.AliveState;
using EnemyType = Dravon.AIBrain.EnemyType;
using TargetType = Dravon.TargetMarker.TargetType;

namespace Dravon;

/// <summary>The active targets of one side, with the box around them that the camera frames.</summary>
public sealed class EnemyTargetGroup(EnemyTargetManager.Loyalty loyalty)
{
    /// <summary>The score of a building, at which the squad aims when nobody else is left.</summary>
    public const float MinTargetScoreBuilding = 30000;

    const float HFovMinAngle = 8.5f, HFovMaxAngle = 47, VFovMinAngle = 15, VFovMaxAngle = 75;
    const int AllBoundsMax = 32;

    const TargetType Attackers = TargetType.Squad | TargetType.SquadLeader;

    const TargetType Defenders = TargetType.EnemyTroop | TargetType.EnemyTurret | TargetType.ViewMod
        | TargetType.BuildingFocus | TargetType.Disabled;

    /// <summary>Changes whenever the members do. While it is 0 nobody has a box, and the rest is out of date.</summary>
    public int GroupTargetID;

    public Vector3 GroupTargetPos;
    public float GroupTargetRadius;

    public float GroupTargetRadiusVertical => GroupTargetRadius;

    public Box GroupTargetBounds { get; private set; }

    public List<TargetMarker> TargetObjs { get; } = new(8);

    /// <summary>The members' own boxes, from the last <see cref="FindEnemyGroupBoundsTransform"/>.</summary>
    public List<Box> AllBounds { get; } = new(AllBoundsMax);

    public static bool FindSingleObjectBounds(SceneObject? target, out Box bounds, out int id) =>
        FindBounds(target, node: null, machineHalfWidth: 2, out bounds, out id);

    /// <param name="node">The box is measured in its space.</param>
    public static bool FindSingleObjectBoundsTransform(
        SceneObject? target, Transform? node, out Box bounds, out int id) =>
        FindBounds(target, node, machineHalfWidth: node == null ? 3 : 2, out bounds, out id);

    public static bool IsTargetValid(SceneObject? target)
    {
        if (target == null || !target.ActiveInHierarchy || target.Get<Health>().Alive?.IsDead() == true)
            return false;

        if (target.Get<CharController>().Alive is { } character)
        {
            return character.AiBrain.Alive
                is null or { Type: not EnemyType.Mine, AliveState: AliveState.Attack or AliveState.Unset };
        }

        return target.Below<BuildingDestructibleGroup>(inactive: false).Alive is { } group
            ? !group.IsDestroyed
            : target.Above<BuildingController>().Alive is null or { Destroying: false, Destroyed: false };
    }

    /// <summary>The point to aim at.</summary>
    public static Vector3 GetTargetPos(SceneObject? target)
    {
        if (target == null)
            return Vector3.Zero;

        if (target.Get<AIBrain>().Alive is { } brain && brain.OwnerChar != null
            && brain.Type is not (EnemyType.Unknown or EnemyType.Turret or EnemyType.Mine or EnemyType.Vehicle))
            return brain.OwnerChar.GetHeadPos();

        return target.Below<DefaultTargetMarker>(inactive: false).Alive?.Transform.Position
            ?? target.Below<Collider>(inactive: false).Alive?.Bounds.Center
            ?? target.Transform.Position;
    }

    /// <summary>The vertical field of view at which a ball just fits the picture's width.</summary>
    public static float GetRequiredZoomFOV(Vector3 cameraPos, Vector3 centre, float radius)
    {
        var across = Maths.Clamp(AngleOf(cameraPos, centre, radius), HFovMinAngle, HFovMaxAngle) * Maths.DegToRad;
        return 2 * MathF.Atan(MathF.Tan(across / 2) * Window.Height / Playfield.Width) * Maths.RadToDeg;
    }

    public static float GetRequiredZoomFOVVertical(Vector3 cameraPos, Vector3 centre, float radius) =>
        Maths.Clamp(AngleOf(cameraPos, centre, radius), VFovMinAngle, VFovMaxAngle);

    public float GetRequiredZoomFOV(Vector3 cameraPos) =>
        GetRequiredZoomFOV(cameraPos, GroupTargetPos, GroupTargetRadius);

    public void EvaluateEnemyTargets()
    {
        FindEnemiesByLoyalty();
        FindEnemyGroupBounds(out var bounds, out GroupTargetID);
        if (GroupTargetID != 0)
            (GroupTargetBounds, GroupTargetPos, GroupTargetRadius) = (bounds, bounds.Center, bounds.Extents.Length());
    }

    public void FindEnemiesByLoyalty() => TargetMarkerManager.GetTargetMarkerList(
        loyalty == EnemyTargetManager.Loyalty.Defender ? Defenders : Attackers, TargetObjs);

    public void FindEnemyGroupBounds(out Box bounds, out int id)
    {
        var union = default(Union);
        foreach (var marker in TargetObjs)
        {
            if (FindSingleObjectBounds(marker.Host, out var box, out var member))
                union.Add(box, member);
        }

        (bounds, id) = (union.Bounds, union.Id);
    }

    public void FindEnemyGroupBoundsTransform(Transform? node, out Box bounds, out int id)
    {
        var union = default(Union);
        AllBounds.Clear();
        foreach (var marker in TargetObjs)
        {
            if (!FindSingleObjectBoundsTransform(OwnerOf(marker), node, out var box, out var member))
                continue;

            union.Add(box, member);
            if (AllBounds.Count < AllBoundsMax)
                AllBounds.Add(box);
        }

        (bounds, id) = (union.Bounds, union.Id);
    }

    /// <summary>The box of the member for whom the camera cares most; false if it cares for none.</summary>
    public bool GetBestEnemyBounds(out Box bounds, out int id, out float weight)
    {
        var (best, bestWeight) = (default(SceneObject), 0f);
        foreach (var marker in TargetObjs)
        {
            if (OwnerOf(marker).Alive?.Get<AIBrain>().Alive is { } brain
                && brain.GetCameraTargetingWeight() > bestWeight)
                (best, bestWeight) = (brain.Host, brain.CameraTargetingWeight);
        }

        var found = FindSingleObjectBoundsTransform(best, node: null, out bounds, out id);
        weight = found ? bestWeight : 0;
        return found;
    }

    /// <summary>
    /// At the headquarters, makes the camera care more for the member who is nearest to these pixels.
    /// </summary>
    public void UpdateNearestEnemyToScreenPos(Vector3 screenPos)
    {
        var building = DravonGameController.Instance.GetActiveBuilding(true);
        if (building.Alive?.BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase
            || CameraManager.GetMainCamera().Alive is not { } camera)
            return;

        var (nearest, least) = (default(SceneObject), float.MaxValue);
        foreach (var marker in TargetObjs)
        {
            if (!FindSingleObjectBoundsTransform(OwnerOf(marker), node: null, out var box, out _))
                continue;

            var apart = Vector2.DistanceSquared(camera.WorldToScreen(box.Center).XY, screenPos.XY);
            if (apart < least)
                (nearest, least) = (OwnerOf(marker), apart);
        }

        nearest.Alive?.Get<AIBrain>().Alive?.IncreaseCameraTargetingWeight();
    }

    /// <summary>Offers one of the nearest members, if it beats the score that is passed in. Lower is better.</summary>
    public void GetBestTarget(SceneObject source, ref TargetMarker? target, ref float score)
    {
        foreach (var marker in TargetObjs)
        {
            if (marker == null || marker.Type == TargetType.ViewMod)
                continue;

            var own =
                Vector3.DistanceSquared(source.Transform.Position, marker.Transform.Position) * Rng.Range(0.75f, 1);
            if (own < score && marker.Get<AIBrain>().Alive is not { OkToShoot: false })
                (target, score) = (marker, own);
        }
    }

    static SceneObject? OwnerOf(TargetMarker marker) => marker.OwnerObj.Alive ?? marker.Host.Alive;

    static float AngleOf(Vector3 cameraPos, Vector3 centre, float radius) =>
        Vector3.Distance(cameraPos, centre) is > 0 and var distance
            ? 2 * MathF.Atan(radius / distance) * Maths.RadToDeg
            : 45;

    static bool FindBounds(SceneObject? target, Transform? node, float machineHalfWidth, out Box bounds, out int id)
    {
        (bounds, id) = (default, 0);
        if (target.Alive?.Get<AIBrain>().Alive
            is not { OkToShoot: true, Type: not (EnemyType.Unknown or EnemyType.Mine) } brain)
            return false;

        var (half, height) =
            brain.Type is EnemyType.Turret or EnemyType.Vehicle ? (machineHalfWidth, 2) : (0.75f, 1.75f);
        var feet = brain.GetCameraFocusPosition();
        bounds = Box.FromCorners(new Vector3(-half, 0, -half), new Vector3(half, height, half));
        if (node != null)
        {
            bounds = bounds.Transformed(Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(node.Rotation)));
            feet = node.ToLocal(feet);
        }

        bounds = Box.FromCorners(bounds.Min + feet, bounds.Max + feet);
        id = brain.Host.Id ^ (brain.SpawnNode.Alive?.Id ?? 0);
        return true;
    }

    struct Union
    {
        public Box Bounds;
        public int Id;
        bool begun;

        public void Add(Box box, int member)
        {
            if (begun)
                box.Enclose(Bounds);
            (Bounds, Id, begun) = (box, unchecked(Id + member), true);
        }
    }
}
