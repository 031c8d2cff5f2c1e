using static Dravon.HUD_3DHUDPositioner;

namespace Dravon.Game.Tests;

public sealed class HealthBarTests : IDisposable
{
    readonly LogWatch logged = new();
    readonly LoopSession loop =
        GameLoop.Headless(new() { Content = [Repository.Content], Display = Display.Offscreen });
    readonly Camera view, hud;

    public HealthBarTests()
    {
        view = new SceneObject("View") { Tag = "MainCamera" }.Add<Camera>();
        view.Transform.Position = new Vector3(0, 2, -10);
        (view.CullingMask, view.Clear, view.Background) = (1, Clearing.Colour, Colour.Parse("#8cc152"));
        hud = new SceneObject("3DHUDCamera").Add<Camera>();
        (hud.Orthographic, hud.Depth, hud.Clear) = (true, 1, Clearing.Depth);
        hud.CullingMask = 1 << (int)Layers.User_HUD;
    }

    static SceneObject BarTemplate => Packaged.Load<SceneObject>("Assets/Interface/Hud/EnemyHealthBar.prefab")!;

    public void Dispose()
    {
        loop.Dispose();
        logged.Dispose();
    }

    [Fact]
    public void A_bar_floats_over_the_wounded_in_their_colour_and_hides_when_nothing_happens()
    {
        var guards = Enum.GetValues<DamageElement>()
            .Select(element => Guard(element, new Vector3(0, (int)element - 1, 0)))
            .ToList();
        guards.ForEach(guard => Hurt(guard, 10 + 15 * guards.IndexOf(guard)));
        guards[2].ShowShield();
        guards[0].Transform.Position += Vector3.Right * 2;
        loop.Step(40);
        loop.Screenshot(Path.Combine(Repository.Pictures, "health-bars.png"));

        var bar = guards[0].EnemyHealthBar!.Get<Renderer>()!;
        var overHead = view.WorldToScreen(guards[0].Transform.Position + Vector3.Up * 2);
        Assert.True(bar.Enabled);
        Assert.True(hud.WorldToScreen(bar.Transform.Position).XY.Near(overHead.XY, within: 1));
        Assert.Equal(0.9f, bar.Material!.GetFloat("_Health"));
        Assert.Equal(Colour.Red, bar.Material.GetColour("_BarColor"));

        loop.Step(60);
        Assert.False(bar.Enabled);
    }

    [Fact]
    public void The_bar_of_the_fallen_runs_empty_and_then_serves_the_next()
    {
        var guard = Guard(DamageElement.BLUE, Vector3.Zero);
        Hurt(guard, 99);
        var bar = guard.EnemyHealthBar!;
        var paint = bar.Get<Renderer>()!.Material!;
        loop.Step(40);
        Assert.Equal(0.05f, paint.GetFloat("_Health"));

        guard.SetDamage(1);
        guard.PoolObject_OnDestroy();
        loop.Step(5);
        Assert.Equal((true, -0.1f), (bar.Host.Active, paint.GetFloat("_Health")));
        loop.Step(15);
        Assert.False(bar.Host.Active);

        var colourless = Guard(DamageElement.Undefined, Vector3.Zero);
        Hurt(colourless, 50);
        loop.Step(2);
        Assert.Same(bar, colourless.EnemyHealthBar);
        Assert.NotEqual(Colour.Blue, paint.GetColour("_BarColor"));
    }

    [Fact]
    public void Who_wants_no_bar_gets_none()
    {
        var guard = Guard(DamageElement.RED, Vector3.Zero);
        guard.Get<CharController>()!.RequiresHealthHUD = false;
        Hurt(guard, 10);

        Assert.Null(guard.EnemyHealthBar);
    }

    [Theory]
    [InlineData(LCR.Left, TMB.Top, 0, 0)]
    [InlineData(LCR.Centre, TMB.Middle, 0.5f, 0.375f)]
    [InlineData(LCR.Right, TMB.Bottom, 1, 0.75f)]
    public void A_piece_of_the_hud_lays_its_side_on_the_point_and_covers_its_share(
        LCR across, TMB down, float point, float left)
    {
        var piece = new SceneObject("Piece");
        piece.Transform.SetLocal(new Vector3(9, 9, 9), Quaternion.Identity, new Vector3(3));
        piece.Add<SpriteRenderer>().Sprite = BarTemplate.Get<SpriteRenderer>()!.Sprite;
        var positioner = piece.Add<HUD_3DHUDPositioner>();
        positioner.Layouts.Add(new HUDPositionSettings
        {
            PositioningLCR = across,
            PositioningTMB = down,
            NormalisedPositionX = point,
            NormalisedPositionY = point,
            NormalisedScale = 0.25f,
        });
        loop.Step(2);

        positioner.GetScreenPositions(out var topLeft, out var size);
        Assert.Equal(Window.Width / 4f, -size.X, tolerance: 1f);
        Assert.Equal(Window.Width * left, topLeft.X, tolerance: 1f);
        Assert.Equal((Window.Height + size.Y) * point, topLeft.Y, tolerance: 1f);
    }

    static void Hurt(Health health, float damage) =>
        health.Get<CharController>()!.ApplyHitDamage(new HitInfo { Damage = damage }, 100);

    Health Guard(DamageElement element, Vector3 position)
    {
        var character = new SceneObject("Guard").Add<CharController>();
        character.Transform.Position = position;
        character.RequiresHealthHUD = true;
        character.DamageHandlerRef = DefenceFigures.Receiver(element);
        var health = character.Host.Add<Health>();
        health.ShieldHUDPrefab = BarTemplate;
        health.Value = 100;
        loop.Step();
        return health;
    }
}
