namespace Dravon;

/// <summary>The player has given up: no result is shown, and the exit waits for the server.</summary>
public sealed class LevelModeQuit : LevelMode
{
    public override void Begin(int previousMode)
    {
        DisableAllHUDs();
        LevelAudio.Reset("Music/Mission_Fail");
        Audio.Post("Amb/Frontend");
        Level.RequestEndMission();
    }

    public override void Update() => LevelController.SetMode(LevelController.Mode.Exit);
}
