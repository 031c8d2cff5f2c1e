namespace Dravon;

/// <summary>
/// Brings in further sound events whenever a level begins to load, and takes them along when it goes.
/// </summary>
public sealed class AudioComponentGroup : Script
{
    const string LevelLoadBegin = "OnLevelLoadBegin";

    /// <summary>Those with an <see cref="AudioComponent"/> on their root are loaded.</summary>
    public List<SceneObject?> AudioPrefabs = [];

    /// <summary>Content may give them; they are not loaded.</summary>
    public List<SceneObject?> AudioPrefabsNoMPEG = [];

    readonly List<string> detachedComponentPaths = [];
    readonly List<SceneObject> instances = [];

    protected override void OnStarted() => EventManager.AddListener(LevelLoadBegin, OnLevelLoadBegin);

    protected override void OnDestroyed()
    {
        EventManager.RemoveListener(LevelLoadBegin, OnLevelLoadBegin);
        DestroyDetachedAudioComponents();
    }

    /// <summary>They replace those of the last level.</summary>
    public void DetachAudioComponents(List<SceneObject?> templates)
    {
        if (!Audio.Ready)
            return;

        DestroyDetachedAudioComponents();
        var groupPath = $"{nameof(Audio)}_{Host.Name}";
        foreach (var template in templates)
        {
            if (template == null)
                continue;

            var instance = template.Copy();
            instances.Add(instance);
            Hierarchy.TraverseApplyFunctor(instance, static part =>
            {
                part.Name = Helper.WithoutCloneMark(part.Name);
                return true;
            });
            if (instance.Get<AudioComponent>() == null)
                continue;

            detachedComponentPaths.Add($"{groupPath}_{instance.Name}");
            Audio.Load(instance.Name, groupPath);
        }
    }

    public void DestroyDetachedAudioComponents()
    {
        detachedComponentPaths.ForEach(Audio.Unload);
        detachedComponentPaths.Clear();
        foreach (var instance in instances)
            Destroy(instance);
        instances.Clear();
    }

    void OnLevelLoadBegin(Component? source, EventArgs? args) => DetachAudioComponents(AudioPrefabs);
}
