using static Dravon.CameraManager;

namespace Dravon.Game.Tests;

public sealed class CameraTests : IDisposable
{
    readonly LogWatch log = new();
    readonly LoopSession loop =
        GameLoop.Headless(new() { Content = [Repository.Content, Repository.Samples], Display = Display.Offscreen });

    readonly SceneObject gallery;
    readonly Camera camera;

    public CameraTests()
    {
        Scene.Load("CameraGallery");
        gallery = SceneObject.Named("Gallery")!;
        camera = gallery.Need<Camera>("Camera Game");
        Manager.OnLevelReady();
        loop.Step();
    }

    static CameraManager Manager => CameraManager.Instance;

    public void Dispose()
    {
        loop.Dispose();
        log.Dispose();
        Assert.Empty(log.Problems);
    }

    void Screenshot(string name) => loop.Screenshot(Path.Combine(Repository.Pictures, $"camera-{name}.png"));

    CameraProxy CutToProxy()
    {
        gallery.Need("Cut Scene").Active = true;
        loop.Step(2);
        return gallery.Need<CameraProxy>("Proxy");
    }

    [Fact]
    public void A_shake_moves_the_picture_only_and_dies_away()
    {
        var rest = CutToProxy().Transform.Position;
        List<float> drawn = [];
        Camera.Rendering += _ => drawn.Add(Vector3.Distance(rest, camera.Transform.Position));

        TakeHit(new HitInfo { Type = HitInfo.DamageType.Explosion });
        for (var step = 0; step < 50; step++)
        {
            loop.Step();
            Assert.True(camera.Transform.Position.Near(rest));
        }

        Assert.InRange(drawn.Max(), 0.02f, 0.15f * MathF.Sqrt(2));
        Assert.Equal(0, drawn[^1], 4);
        Assert.True(gallery.Need("Follower").Transform.Position.Near(rest + Vector3.Up));
    }

    [Fact]
    public void A_blend_that_interrupts_another_starts_from_the_pose_on_the_screen()
    {
        var proxy = CutToProxy().Transform;
        var start = proxy.Position;

        Manager.ActivateCameraSettingsBlend(1);
        proxy.Position = start + Vector3.Right * 8;
        loop.Step(30);
        Assert.True(camera.Transform.Position.Near(start + Vector3.Right * 4, within: 0.01f));

        Manager.ActivateCameraSettingsBlend(1);
        proxy.Position = start;
        loop.Step();
        Assert.True(camera.Transform.Position.Near(start + Vector3.Right * 4, within: 0.01f));

        loop.Step(60);
        Assert.True(camera.Transform.Position.Near(start) && !Manager.IsBlendingBetweenModes());
    }

    [Fact]
    public void A_scope_zooms_in_kicks_is_steered_within_its_limit_and_leaves_the_camera_as_it_was()
    {
        var scope = gallery.Need<ScopeCamera>("Scope");
        var before = Pose();
        scope.SetCameraRecoilAnimations(gallery.Need<ClipPlayer>("Recoil"));
        Assert.True(scope.ActivateScopeCamera(null));
        Assert.True(loop.StepUntil(scope.IsReadyToFire, 120));
        Screenshot("scope");
        var aim = camera.Transform.Forward;
        Assert.True(
            camera.WorldToViewport(gallery.Need("Far").Transform.Position) is { X: > 0 and < 1, Y: > 0 and < 1 });

        scope.Fire();
        loop.Step(5);
        Assert.InRange(aim.AngleTo(camera.Transform.Forward), 1.5f, 2.5f);
        scope.AdjustAiming(Vector3.Right * 900);
        loop.Step(30);
        Assert.InRange(aim.AngleTo(camera.Transform.Forward), 4.5f, 5.5f);

        scope.DeactivateScopeCamera();
        Assert.True(loop.StepUntil(() => !scope.InZoom(), 120));
        Assert.Equal(before, Pose());

        string Pose() =>
            $"{camera.Transform.Position} {camera.Transform.Forward:F3} {camera.FieldOfView} {camera.CullingMask}";
    }

    [Fact]
    public void A_narrower_view_steps_back_and_a_zoom_without_a_target_changes_nothing()
    {
        Manager.UpdateZooming2(null, Vector3.Zero);
        Manager.UpdateCameraTransformMaintainFOVTest(
            camera, Vector3.Back, Vector3.Zero, 60, 10, canZoom: true, limitFOV: true);
        Assert.Equal((60, -6.55f, true), (camera.FieldOfView, camera.Transform.Position.Z, Manager.IsZoomingIn()));

        Manager.UpdateZooming(null);
        Manager.UpdateCameraTransformMaintainFOVTest(
            camera, Vector3.Back, Vector3.Zero, 60, 10, canZoom: false, limitFOV: true);
        Screenshot("narrowed");
        Assert.Equal((30, false), (camera.FieldOfView, Manager.IsZoomingIn()));
        Assert.Equal(-1 - 5.55f * 2.1547f, camera.Transform.Position.Z, 2);
    }

    [Fact]
    public void A_spline_runs_from_its_start_camera_through_its_inner_point_to_its_end_camera()
    {
        var spline = gallery.Need<CameraTriggerSpline>("Spline").SplineToCoverPointInfo.Spline;

        Assert.Equal(
            [new(-10, 5, -10), new(0, 9, -18), new Vector3(10, 5, -10)],
            new[] { 0, 0.5f, 1 }.Select(t => Vector3.Round(spline.Position(t, out _))));
    }

    [Fact]
    public void A_framed_span_reaches_from_the_lower_edge_to_the_upper()
    {
        gallery.Need("Framing").Active = true;
        loop.Step(2);
        Screenshot("framing");

        Assert.Equal(0, camera.WorldToViewport(Vector3.Back * 10).Y, 3);
        Assert.Equal(1, camera.WorldToViewport(Vector3.Forward * 10).Y, 3);
    }

    [Fact]
    public void A_second_shake_puts_the_targets_of_the_first_back()
    {
        var (shaker, near, far) = (gallery.Need<CameraShake>("Shaker"), gallery.Need("Near"), gallery.Need("Far"));

        shaker.ApplyCameraShake([near], [new Vector3(3)], "Jolt");
        loop.Step(12);
        Assert.Equal(6, near.Transform.Position.Y, 3);

        shaker.ApplyCameraShake([far], [Vector3.One], "Jolt");
        Assert.Equal(0, near.Transform.Position.Y);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(1.5f, 0.375f, 0.25f)]
    [InlineData(4.5f, 0.875f, 0.75f)]
    [InlineData(9, 1, 1)]
    public void The_bob_follows_the_speed_over_the_ground(float speed, float pace, float height)
    {
        var bob = new CameraBobFader();
        for (var step = 0; step < 200; step++)
            bob.SetScalarsFromGroundSpeed(speed);

        Assert.True(new Vector2(pace, height).Near(new(bob.TimeScalar, bob.BobScalar), within: 0.001f));
    }
}
