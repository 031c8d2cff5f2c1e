/*
 * Runs the race as four modes held by a LogicControllerBase, which OnStep updates. OnStarted takes
 * both cars and enters Intro; that gives way to Racing, which drives the cars at each step until
 * one has covered the distance. Won or Lost then reports the outcome once, on being entered.
 * RacePanel reads Mode and both cars to paint them.
 */
namespace Dravon;

/// <summary>
/// A drag race of two cars. Winning completes the element of the fight on its object; losing ends the level.
/// </summary>
public sealed class RaceController : MonoSingleton<RaceController>
{
    public enum RaceMode
    {
        Intro,
        Racing,
        Won,
        Lost,
    }

    /// <summary>Optional. The race starts when the first timeline on or below it has ended.</summary>
    public SceneObject? IntroCutscene;

    /// <summary>The objects with the cars. They are hidden until the start.</summary>
    public SceneObject? PlayerCarTimeline, OpponentCarTimeline;

    /// <summary>Content may give them; they are not played.</summary>
    public SceneObject? SuccessCutscene, FailureCutscene;

    public float CameraDistance = 10, CameraHeight = 2;

    readonly LogicControllerBase logicController = new();

    public RaceCar PlayerCar { get; private set; } = null!;

    public RaceCar OpponentCar { get; private set; } = null!;

    /// <summary>
    /// A negative current mode reads as Intro, so RacePanel leaves the cars alone while they may
    /// still be null.
    /// </summary>
    public RaceMode Mode => (RaceMode)Math.Max(logicController.CurrentMode, 0);

    protected override void OnStarted()
    {
        PlayerCar = TakeCar(PlayerCarTimeline, "Vehicles/Car_Engine1", "Vehicles/Car_GearChange1");
        // Set after TakeCar, whose InitCar puts it back to zero. The opponent stays at zero, 10 to
        // the side.
        PlayerCar.StartPoint = new(10, 0, 0);
        OpponentCar = TakeCar(OpponentCarTimeline, "Vehicles/Car_Engine2", "Vehicles/Car_GearChange2");
        OpponentCar.AutoChangeUp = 6200;

        // Both cars and all modes must be in place before the first SetMode, because Intro without
        // a cutscene asks for Racing at once, and that starts the cars.
        logicController.RegisterLogicMode((int)RaceMode.Intro, new RaceModeIntro(this));
        logicController.RegisterLogicMode((int)RaceMode.Racing, new RaceModeRacing(this));
        logicController.RegisterLogicMode((int)RaceMode.Won, new RaceModeWon(this));
        logicController.RegisterLogicMode((int)RaceMode.Lost, new RaceModeLost());
        SetMode(RaceMode.Intro);
    }

    protected override void OnStep() => logicController.UpdateController();

    public void Reset()
    {
        PlayerCar.ResetCar();
        OpponentCar.ResetCar();
    }

    /// <summary>Looks past the player's car at the opponent's.</summary>
    public void SetCamera()
    {
        if (Camera.Main.Alive is not { Transform: var eye })
            return;

        // Points from the opponent to the player. With the cars at (10, 0, 0) and the origin it is
        // (1, 0, 0), so the default eye stands at (20, 2, 0) and looks level towards (19, 2, 0).
        var away = (PlayerCar.Transform.Position - OpponentCar.Transform.Position).Normalized;
        eye.Position = PlayerCar.Transform.Position + away * CameraDistance + Vector3.Up * CameraHeight;
        eye.LookAt(eye.Position - away);
    }

    RaceCar TakeCar(SceneObject? carrier, string revSound, string gearChangeSound)
    {
        // Without an object from content the car gets a bare one below the race, so that the race
        // can still run.
        if (carrier == null)
        {
            carrier = new SceneObject(nameof(RaceCar));
            carrier.Transform.SetParent(Transform);
        }

        var car = carrier.GetOrAdd<RaceCar>();
        carrier.Active = false;
        car.InitCar(this);
        (car.RevSound, car.GearChangeSound) = (revSound, gearChangeSound);
        return car;
    }

    void SetMode(RaceMode mode) => logicController.SetLogicMode((int)mode);

    sealed class RaceModeIntro(RaceController race) : LogicMode
    {
        public override void Begin(int previousMode)
        {
            if (race.IntroCutscene != null)
                race.IntroCutscene.Active = true;
            else
                race.SetMode(RaceMode.Racing);
        }

        public override void Update()
        {
            // A cutscene that is gone or has no timeline counts as ended, so the race cannot wait
            // for it forever.
            var timeline = race.IntroCutscene.Alive?.Below<TimelineController>();
            if (timeline == null || timeline.GetTimeModifierComponent().LocalTime >= timeline.EndTime)
                race.SetMode(RaceMode.Racing);
        }
    }

    sealed class RaceModeRacing(RaceController race) : LogicMode
    {
        public override void Begin(int previousMode)
        {
            race.PlayerCar.StartCar();
            race.OpponentCar.StartCar();
            race.IntroCutscene.Alive?.Active = false;
        }

        public override void Update()
        {
            race.PlayerCar.UpdateCar();
            race.OpponentCar.UpdateCar();
            // Both cars have moved by now and the player's is asked first, so a finish in the same
            // step is a win.
            if (race.PlayerCar.HasCompleted())
                race.SetMode(RaceMode.Won);
            else if (race.OpponentCar.HasCompleted())
                race.SetMode(RaceMode.Lost);
        }
    }

    sealed class RaceModeWon(RaceController race) : LogicMode
    {
        public override void Begin(int previousMode) => ActionElement.OnElementComplete(race.Host);
    }

    sealed class RaceModeLost : LogicMode
    {
        public override void Begin(int previousMode) =>
            LevelController.EndLevel(LevelController.LevelExitReason.MissionFail_timeOut);
    }
}
