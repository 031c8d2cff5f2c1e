namespace Dravon;

/// <summary>The mission is lost: the server is told, then the result is shown.</summary>
public sealed class LevelModeGameOver : LevelMode
{
    bool hudShowing;

    public override void Begin(int previousMode)
    {
        hudShowing = false;
        DisableAllHUDs();
        LevelAudio.ResetWithAmbience(); // the same waves twice would sound hollow
        Audio.Post("Music/Mission_Fail", action: AudioAction.ResetSequence);
        Audio.Post("Music/Mission_Fail");
        Audio.Post("Amb/Frontend");
        Level.RequestEndMission();
    }

    public override void Update()
    {
        if (hudShowing)
        {
            ExitAfterResult();
        }
        else if (Level.ExitResponseValid)
        {
            hudShowing = true;
            DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: false).Alive?.Sleep();
            ShowResult();
        }
    }
}
