namespace Dravon;

/// <summary>Tells the driver where the tutorial wants a touch.</summary>
/// <remarks>
/// "Arrow" is what the hand points at, once it shows, and "Drop" where it drags that to. "Guide" is a page that waits to be turned. "Foe" is where to hold
/// the member so that he hits the nearest defender.
/// </remarks>
public static class TutorialLocator
{
    const float TargetPixels = 16, MemberRow = 0.2f;

    public static void ServeDriver()
    {
        var locate = Driver.Locate;
        Driver.Locate = name => name switch
        {
            "Arrow" => LocateArrow(),
            "Drop" => UITutorialArrow.DropElement().Alive is { } place ? UILocator.Locate(place) : null,
            "Guide" => LocatePage(),
            "Foe" => LocateFoe(),
            _ => locate?.Invoke(name),
        };
    }

    static Rect? LocateArrow()
    {
        if (!UITutorialArrow.IsDrawn || UITutorialArrow.TrackElement().Alive is not { } target)
            return null;
        if ((target is UIControl || target.Children.Length > 0) && UILocator.Locate(target) is { } control)
            return control;

        // A mark over the world, or a sign on the map: the touch goes through it.
        var pixel = target.Root!.ActiveCamera!.WorldToScreen(target.Transform.Position).XY;
        return UIManager.Instance.ProcessControlEvents && !UIRoot.IsModalActive() ? Around(pixel) : null;
    }

    static Rect? LocateFoe()
    {
        if (!LevelController.IsLevelPlaying() || CameraManager.GetMainCamera().Alive is not { } camera
            || DravonGameController.Instance.Alive?.GetActiveBuilding(nullIfDestroyed: true).Alive is not { } building
            || !CameraManager.Instance.IsSettledInShooterMode(1)
            || SquadController.Instance.GetActiveSquadMember().Alive is not { } member)
            return null;

        // It is the weapon that must be under the target, and he carries it to one side. It swings when he turns, so
        // by its place he would hesitate between two guards.
        var body = Across(member.Transform.Position);
        var muzzle = Across(member.GetWeaponProjectile().Alive?.Transform.Position ?? member.Transform.Position);
        // The last guard may have run to where nobody can aim just now. He will be back, and his hut can wait.
        var markers = TargetMarkerManager.Instance;
        var guards = markers.ListActiveTM.Exists(IsGuard) ? markers.ListActiveTM : markers.MarkerList;
        var target = guards
            .Where(IsGuard)
            .Select(marker => Across(marker.VWorldPos))
            .DefaultIfEmpty(Across(building.Transform.Position))
            .MinBy(x => MathF.Abs(x - body));
        return Around(new(Math.Clamp(target - muzzle + body, 0, Window.Width), MemberRow * Window.Height));

        bool IsGuard(TargetMarker marker) => marker.BuildingOwner == building
            && marker.Matches(TargetMarker.TargetType.EnemyTroop | TargetMarker.TargetType.EnemyTurret);

        float Across(Vector3 point) => camera.WorldToScreen(point).X;
    }

    static Rect Around(Vector2 pixel) => new(pixel - new Vector2(TargetPixels / 2), new Vector2(TargetPixels));

    static Rect? LocatePage() =>
        SceneObject.All<TutorialDialog>(inactive: false).FirstOrDefault(dialog => dialog.WaitsForTap).Alive is { } speaker
            ? UILocator.Locate(speaker.Host.Need<UIButton>("FullScreenButton"))
            : null;
}
