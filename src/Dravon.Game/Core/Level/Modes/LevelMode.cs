namespace Dravon;

/// <summary>One mode of the <see cref="LevelController"/>.</summary>
public abstract class LevelMode : LogicMode
{
    protected const string ResultHud = "HUD_MissionComplete_V2";

    protected static LevelController Level => LevelController.Instance;

    /// <summary>The level's exit waits for every routine that is started here.</summary>
    public static Routine StartCoroutine(Steps routine) => Level.StartCoroutine(routine);

    protected static void DisableAllHUDs() => HUDManager.Instance.Alive?.DisableAllHUDs();

    protected static void ShowResult() => HUDManager.Show(ResultHud, bShow: true, bForceShow: false);

    /// <summary>A level without a result screen leaves at once.</summary>
    protected static void ExitAfterResult()
    {
        if (HUD_MissionComplete.Instance.Alive?.SequenceComplete != false)
            LevelController.SetMode(LevelController.Mode.Exit);
    }
}
