using System.Diagnostics.CodeAnalysis;

namespace Dravon;

// The camera and every member have a cursor on the route, and all are stepped together.
public sealed partial class DravonGameController
{
    /// <summary>Those who run in start this far ahead of the camera's foot, less a random part.</summary>
    const float TransitionSquadRunOnOffset = 2, TransitionSquadRunOnOffsetRandom = 1;

    readonly List<RouteHandler> squadHandlers = [];
    float routeProgressCameraLinear;

    public RouteHandler CameraRouteHandler { get; } = new();

    public List<RouteSection>? GetRouteSections() => LevelBuilder.ValidInstance ? Builder.RouteSections : null;

    public RouteSection? GetRouteSection(int section) =>
        GetRouteSections() is { } sections && (uint)section < sections.Count ? sections[section] : null;

    public RouteSection? GetCurrentRouteSection() => GetRouteSection(CameraRouteHandler.SectionIndex);

    public void GetCurrentRouteSectionAndAttack(out RouteSection? rs, out RouteSectionAttack? rsa)
    {
        rs = GetCurrentRouteSection();
        var index = CameraRouteHandler.SectionAttackIndex;
        rsa = index < rs?.AttackInfo.Count ? rs.AttackInfo[index] : null;
    }

    /// <summary>The first attacks of the section before the current one, and of the current one.</summary>
    /// <returns>Whether both sections exist.</returns>
    public bool GetRouteSectionAttackPrevCurr(out RouteSectionAttack? rsa1, out RouteSectionAttack? rsa2)
    {
        (rsa1, rsa2) = (null, null);
        if (GetRouteSection(CameraRouteHandler.SectionIndex - 1) is not { } previous
            || GetCurrentRouteSection() is not { } current)
            return false;

        (rsa1, rsa2) = (previous.AttackInfo.FirstOrDefault(), current.AttackInfo.FirstOrDefault());
        return true;
    }

    /// <summary>The first section with an attack, from the current one on, and its first attack.</summary>
    public bool GetNearestValidRouteSectionAttack(
        [NotNullWhen(true)] out RouteSection? rs, [NotNullWhen(true)] out RouteSectionAttack? rsa)
    {
        for (var i = CameraRouteHandler.SectionIndex; (rs = GetRouteSection(i)) != null; i++)
        {
            if (rs is { AttackRequired: true, AttackInfo: [var first, ..] })
            {
                rsa = first;
                return true;
            }
        }

        rsa = null;
        return false;
    }

    /// <summary>The next attack is made from where the squad has landed.</summary>
    /// <param name="nextBuilding">Its target, whatever the answer.</param>
    public bool IsCurrentRouteSectionAtPier(out BuildingController? nextBuilding)
    {
        nextBuilding = null;
        if (GetRouteSection(0) is not { } landing || !GetNearestValidRouteSectionAttack(out var next, out var attack))
            return false;

        nextBuilding = Builder.GetGridCell(attack.BuildingLocation).Alive?.BuildingController;
        return next.Location == landing.Location;
    }

    public BuildingController? GetSectionBuilding(bool destroyedCheck)
    {
        GetCurrentRouteSectionAndAttack(out _, out var attack);
        var building = attack == null ? null : Builder.GetGridCell(attack.BuildingLocation).Alive?.BuildingController;
        return building == null || (destroyedCheck && building.Destroyed) ? null : building;
    }

    public bool SectionFinished()
    {
        GetCurrentRouteSectionAndAttack(out var section, out var attack);
        if (section == null)
            return false;
        if (section.AttackInfo is not [.., var last])
            return true;

        return attack == last && Builder.GetGridCell(last.BuildingLocation).Alive is { } cell
            && cell.BuildingController.Alive?.Destroyed != false;
    }

    public bool GameFinished() => GetRouteSections() is { } sections
        && (sections.Count == 0 || (CameraRouteHandler.SectionIndex == sections.Count - 1 && SectionFinished()));

    public void InitRouteSection()
    {
        (activeBuilding, buildingActivationCount) = (null, 0);
        CameraRouteHandler.RouteLinearPathCameraPos = Builder.RouteLinearPathCameraPos;
        CameraRouteHandler.RouteLinearPathCameraTarget = Builder.RouteLinearPathCameraTarget;
        CameraRouteHandler.InitRouteSection();
        foreach (var handler in SquadHandlers())
            handler.InitRouteSection();
    }

    public void StepRouteSection()
    {
        CameraRouteHandler.StepRouteSection(attackSectionOnly: true);
        foreach (var handler in SquadHandlers())
            handler.StepRouteSection(attackSectionOnly: true);
    }

    public void StepRouteSectionAttackIndex()
    {
        CameraRouteHandler.StepRouteSectionAttackIndex();
        foreach (var handler in SquadHandlers())
            handler.StepRouteSectionAttackIndex();
    }

    public void SetRouteProgress(float blend)
    {
        SetRouteProgressCamera(blend);
        SetRouteProgressSquad(blend);
    }

    public void SetRouteProgressCamera(float blend) => CameraRouteHandler.SectionBlend = blend;

    public float GetRouteProgressCamera() => CameraRouteHandler.SectionBlend;

    public void SetRouteProgressSquad(float blend)
    {
        foreach (var handler in SquadHandlers())
            handler.SectionBlend = blend;
    }

    public void SetRouteProgressCameraLinear(float blend) => routeProgressCameraLinear = blend;

    /// <summary>The camera's progress before it is eased.</summary>
    public float GetRouteProgressCameraLinear() => routeProgressCameraLinear;

    /// <param name="offCamera">The members start level with the camera, and not where they were.</param>
    public void SetSquadRunOn(bool active, bool offCamera)
    {
        foreach (var handler in SquadHandlers())
        {
            if (active && offCamera && CameraManager.GetMainCamera().Alive is { } camera)
            {
                var extra = TransitionSquadRunOnOffset - Rand.RandomFloat() * TransitionSquadRunOnOffsetRandom;
                handler.SetPositionerSourceOffsetFromTarget(camera.Transform.Position, extra);
            }

            handler.RunOnActive = active;
        }
    }

    /// <summary>The fight does not wait for those who still run.</summary>
    public bool SquadRunOnFinished() => true;

    public bool CurrentRouteSectionFacingRotation(out Quaternion rot)
    {
        var section = GetCurrentRouteSection();
        rot = Quaternion.Euler(0, (section?.Positioner.Rot ?? 0) * Maths.RadToDeg, 0);
        return section != null;
    }

    /// <summary>Unlike the rotation, it faces the current attack if there is one.</summary>
    public bool CurrentRouteSectionFacingDir(out Vector3 dir)
    {
        GetCurrentRouteSectionAndAttack(out var section, out var attack);
        dir = (attack?.Positioner ?? section?.Positioner) is { Rot: var yaw }
            ? new Vector3(MathF.Sin(yaw), 0, MathF.Cos(yaw))
            : Vector3.Zero;
        return section != null;
    }

    public GridCell? CurrentGridCell() =>
        GetCurrentRouteSection() is { } section ? Builder.GetGridCell(section.Location) : null;

    public Transform? CurrentGridCellGroundTransform() => CurrentGridCell().Alive?.GroundObj.Alive?.Transform;

    public bool CurrentGridCellGroundPos(out Vector3 pos)
    {
        var ground = CurrentGridCellGroundTransform();
        pos = ground.Alive?.Position ?? Vector3.Zero;
        return ground != null;
    }

    /// <returns>The same list at every call.</returns>
    List<RouteHandler> SquadHandlers()
    {
        squadHandlers.Clear();
        foreach (var member in SquadController.Instance.GetSquad())
        {
            if (member.Alive?.AiBrain.Alive?.GetRouteHandler() is { } handler)
                squadHandlers.Add(handler);
        }

        return squadHandlers;
    }
}
