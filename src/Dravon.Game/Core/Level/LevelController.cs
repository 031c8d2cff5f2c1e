namespace Dravon;

/// <summary>Runs a mission's level from its loading to its exit.</summary>
public sealed partial class LevelController : ResourceController<LevelController>
{
    public enum LevelExitReason
    {
        None,
        GameQuit,
        MissionComplete,
        MissionFail,
        MissionFail_timeOut,
        MissionFail_squadDead,
        MissionFail_targets,
        MissionProgress,
        MissionProgress_raid,
    }

    public LevelExitReason ExitReason { get; private set; }

    /// <summary>The first reason that is given counts.</summary>
    public static void EndLevel(LevelExitReason reason)
    {
        if (ValidInstance() && Instance.ExitReason == LevelExitReason.None)
            Instance.ExitReason = reason;
    }

    public static void QuitGame() => EndLevel(LevelExitReason.GameQuit);

    /// <summary>The game is restarting: the level ends without a result.</summary>
    public static void PanicExit() => QuitGame();

    public static bool LevelExiting => CachedInstance.Alive is { ExitReason: not LevelExitReason.None };
}
