namespace Dravon;

/// <summary>How far the camera, or one member of the squad, has come along the route.</summary>
/// <remarks>It blends from where it was to the place of its section; going on to the next is up to its owner.</remarks>
public sealed partial class RouteHandler
{
    /// <summary>A place in the formation, from the left.</summary>
    public enum ReservationId
    {
        None,
        Priority1,
        Priority2,
        Priority3,
        Priority4,
    }

    const float FormationSpacing = 1.5f;

    ReservationId initialReservationId;
    GridLocation initialGridLocation = RouteGenerator.NullLocation;
    RouteSectionPositioner positionerSource, positionerTarget;
    RouteLocation currLocation;

    public ReservationId Reservation { get; private set; }

    /// <summary>The cell of the last section that it has reached.</summary>
    public GridLocation GridLocation { get; private set; } = RouteGenerator.NullLocation;

    public bool Active { get; set; }

    public bool CanMove { get; set; }

    /// <summary>The squad is running in from outside the picture.</summary>
    public bool RunOnActive { get; set; }

    public int SectionIndex { get; private set; }

    public int SectionAttackIndex { get; private set; }

    public float SectionBlend { get; set => field = Maths.Clamp01(value); }

    /// <summary>With a path the way leads along it; without one it is straight.</summary>
    public LinearPath? RouteLinearPathCameraPos { get; set; }

    public LinearPath? RouteLinearPathCameraTarget { get; set; }

    static List<RouteSection>? Sections => LevelBuilder.Instance.RouteSections;

    RouteSection? Section => Sections is { } sections && SectionIndex < sections.Count ? sections[SectionIndex] : null;

    public bool Initialise(PlayerBaseSpawn? spawn, SceneObject? owner)
    {
        if (spawn == null)
            return false;

        (initialReservationId, initialGridLocation) = (spawn.InitialReservationId, RouteGenerator.NullLocation);
        return InitialiseRoute(owner, initMoveVars: true);
    }

    public bool Initialise(GridLocation location, SceneObject? owner)
    {
        (initialReservationId, initialGridLocation) = (ReservationId.None, location);
        return InitialiseRoute(owner, initMoveVars: true);
    }

    /// <summary>Puts the owner on its place at the landing.</summary>
    public bool InitialiseRoute(SceneObject? owner, bool initMoveVars)
    {
        InitRouteSection();
        (Reservation, GridLocation) = (initialReservationId, initialGridLocation);
        LookAt.Initialise();
        LookAt2.Initialise();

        Adopt(LocationInFormation());
        if (owner != null)
        {
            owner.Transform.Position = currLocation.Pos;
            owner.Transform.Rotation = Quaternion.Euler(0, currLocation.Yaw * Maths.RadToDeg, 0);
        }

        if (initMoveVars)
        {
            Active = CanMove = RunOnActive = false;
            AnimDrivesRouteStep = true;
            AnimMoveSpeed = AnimMoveSpeedTarget = RouteMoveSpeed = RouteMoveSpeedTarget = 0;
        }

        return true;
    }

    public void InitRouteSection()
    {
        if (Sections == null)
            return;

        (SectionIndex, SectionAttackIndex, SectionBlend) = (0, 0, 0);
        positionerSource.Pos = positionerSource.Target = positionerTarget.Pos = positionerTarget.Target = Vector3.Zero;
        SetRouteSectionPositionerTarget();
        positionerSource = positionerTarget;
    }

    /// <returns>The section that it now heads for; null at the end of the route, where nothing changes.</returns>
    public RouteSection? StepRouteSection(bool attackSectionOnly)
    {
        var sections = Sections;
        for (var i = SectionIndex + 1; i < sections?.Count; i++)
        {
            if (attackSectionOnly && !sections[i].AttackRequired)
                continue;

            (SectionIndex, SectionAttackIndex) = (i, 0);
            SetRouteSectionPositionerTarget();
            return sections[i];
        }

        return null;
    }

    /// <summary>Heads for the section's next attack, and after the last for the section's own place.</summary>
    public void StepRouteSectionAttackIndex()
    {
        if (Section is not { } section || SectionAttackIndex >= section.AttackInfo.Count)
            return;

        SectionAttackIndex++;
        SetRouteSectionPositionerTarget();
    }

    public void SetRouteSectionPositionerTarget()
    {
        if (Section is not { } section)
            return;

        StartFromHere();
        positionerTarget = section.AttackRequired && SectionAttackIndex < section.AttackInfo.Count
            ? section.AttackInfo[SectionAttackIndex].Positioner
            : section.Positioner;
    }

    /// <summary>Heads straight for a point off the route.</summary>
    public void SetRouteSectionPositionerTargetFromPos(Vector3 point)
    {
        StartFromHere();
        var heading = (point - positionerSource.Pos).Flat.Normalized.Heading * Maths.DegToRad;
        positionerTarget = new RouteSectionPositioner
        {
            Pos = point,
            Target = LookPoint(point, heading),
            Rot = heading,
            RouteStepIndexPos = -1,
            RouteStepIndexTarget = -1,
        };
    }

    /// <summary>Starts from straight behind the target, a distance ahead of the camera's foot.</summary>
    public void SetPositionerSourceOffsetFromTarget(Vector3 cameraPos, float extraDist)
    {
        var ahead = Ahead(positionerTarget.Rot);
        positionerSource.Pos =
            positionerTarget.Pos + ahead * (Vector3.Dot(cameraPos - positionerTarget.Pos, ahead) + extraDist);
        positionerSource.Rot = positionerTarget.Rot;
    }

    /// <summary>The middle of the formation.</summary>
    public bool GetRouteLocationFromSection(out RouteLocation location)
    {
        var position = CalculatePos(positionerSource, positionerTarget, SectionBlend);
        var heading = QOR.Math.InterpAngle(positionerSource.Rot, positionerTarget.Rot, SectionBlend);
        location =
            new RouteLocation(position, LookPoint(position, heading), heading, Pitch: 0, heading, HasTarget: true);
        return true;
    }

    public Vector3 GetFormationOffset(RouteLocation location)
    {
        var fromLeft = Reservation is > ReservationId.None and <= ReservationId.Priority4 ? (int)Reservation - 1 : 0;
        var (sin, cos) = MathF.SinCos(location.Yaw);
        return new Vector3(cos, 0, -sin) * ((fromLeft - (SquadController.MaxSquadMembers - 1) / 2f) * FormationSpacing);
    }

    public Vector3 CalculatePos(in RouteSectionPositioner source, in RouteSectionPositioner target, float blend)
    {
        if (PathBetween(source, target) is not { } path)
            return Vector3.LerpClamped(source.Pos, target.Pos, blend);

        var length = Maths.LerpUnclamped(
            path.LengthToSegment(source.RouteStepIndexPos), path.LengthToSegment(target.RouteStepIndexPos), blend);
        return path.Position(path.TotalLength == 0 ? 0 : length / path.TotalLength);
    }

    public Vector3 CalculateTarget(in RouteSectionPositioner source, in RouteSectionPositioner target, float blend) =>
        LookPoint(CalculatePos(source, target, blend), QOR.Math.InterpAngle(source.Rot, target.Rot, blend));

    public float GetDistanceToTargetPositioner() =>
        Vector3.Distance(CalculatePos(positionerSource, positionerTarget, SectionBlend), positionerTarget.Pos);

    public float GetSectionPathLength() => PathBetween(positionerSource, positionerTarget) is { } path
        ? path.LengthToSegment(positionerTarget.RouteStepIndexPos)
            - path.LengthToSegment(positionerSource.RouteStepIndexPos)
        : Vector3.Distance(positionerSource.Pos, positionerTarget.Pos);

    /// <summary>Degrees, whichever way is shorter.</summary>
    public float GetSectionTurn() =>
        MathF.Abs(QOR.Math.AngleDiff(positionerSource.Rot, positionerTarget.Rot)) * Maths.RadToDeg;

    static Vector3 Ahead(float heading) => new(MathF.Sin(heading), 0, MathF.Cos(heading));

    static Vector3 LookPoint(Vector3 position, float heading) =>
        position + Ahead(heading) * LevelBuilder.RouteCameraOffsetXZ + Vector3.Up * LevelBuilder.RouteCameraOffsetY;

    LinearPath? PathBetween(in RouteSectionPositioner source, in RouteSectionPositioner target) =>
        source.RouteStepIndexPos >= 0 && target.RouteStepIndexPos >= 0 ? RouteLinearPathCameraPos : null;

    void StartFromHere()
    {
        GetRouteLocationFromSection(out var here);
        positionerSource = positionerTarget with { Pos = here.Pos, Rot = here.Yaw, Target = here.Target };
        SectionBlend = 0;
    }

    RouteLocation LocationInFormation()
    {
        GetRouteLocationFromSection(out var location);
        return location with { Pos = location.Pos + GetFormationOffset(location) };
    }

    void Adopt(RouteLocation location)
    {
        currLocation = location;
        LookAt.LookAtTargetPos = LookAt2.LookAtTargetPos = location.Target;
    }
}
