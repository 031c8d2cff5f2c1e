namespace Dravon;

/// <summary>Ends the sounds of a fight, on every way out of a level.</summary>
static class LevelAudio
{
    public const string InGameSounds = "Group_Sfx_Ingame";

    /// <summary>One of them plays from the victory, or from a mech's fall, until home.</summary>
    public static readonly string[] VictoryTunes = ["Music/Mission_Complete", "Music/Mission_Complete_BOSS"];

    /// <summary>Stops the fight's music and noise, and gives their groups the full volume back.</summary>
    /// <param name="alsoStopped">Further events to stop.</param>
    public static void Reset(params ReadOnlySpan<string> alsoStopped)
    {
        foreach (var name in (ReadOnlySpan<string>)["Music/Mission", "Music/Mission_FinalStage", .. alsoStopped])
            Audio.Post(name, action: AudioAction.Stop);

        var (sounds, music) = (Audio.Group(InGameSounds), Audio.Group("Group_Music_InGame"));
        sounds.Stop();
        sounds.VolumeProperty = sounds.Volume = music.VolumeProperty = music.Volume = 1;
    }

    public static void ResetWithAmbience() => Reset("Amb/Island", "Amb/Rain");
}
