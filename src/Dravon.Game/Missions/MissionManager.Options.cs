namespace Dravon;

public sealed partial class MissionManager
{
    const string MusicKey = "Audio_GameMusicOn", SfxKey = "Audio_GameSfxOn";
    const string LeftHandKey = "Option_LeftHandOn", HintsKey = "Option_Hints";

    /// <summary>Heard only after <see cref="UpdateAudioState"/>.</summary>
    public bool GameMusicOn
    {
        get => ReadOption(MusicKey, otherwise: true);
        set => WriteOption(MusicKey, value);
    }

    /// <inheritdoc cref="GameMusicOn"/>
    public bool GameSfxOn
    {
        get => ReadOption(SfxKey, otherwise: true);
        set => WriteOption(SfxKey, value);
    }

    public bool LeftHandOn
    {
        get => ReadOption(LeftHandKey, otherwise: false);
        set
        {
            WriteOption(LeftHandKey, value);
            HUDManager.Instance.Alive?.LeftHandOn = value;
        }
    }

    public bool Hints
    {
        get => ReadOption(HintsKey, otherwise: true);
        set
        {
            WriteOption(HintsKey, value);
            TutorialEventManager.Instance.Hints = value;
        }
    }

    public void UpdateAudio_Boot() => UpdateAudioState(GameMusicOn, GameSfxOn);

    public void UpdateAudioState(bool musicOn, bool sfxOn)
    {
        Audio.Group("Group_SfxALL").VolumeProperty = sfxOn ? 1 : 0;
        Audio.Group("Group_Music").VolumeProperty = musicOn ? 1 : 0;
        Audio.Group("Group_MusicSfx").VolumeProperty = musicOn || sfxOn ? 1 : 0;
    }

    static bool ReadOption(string key, bool otherwise) => Prefs.GetInt(key, otherwise ? 1 : 0) == 1;

    static void WriteOption(string key, bool on) => Prefs.Set(key, on ? 1 : 0);
}
