namespace Dravon;

/// <summary>Its object is on only under certain lighting presets.</summary>
public sealed class LightingEnabler : Component
{
    public string PresetName = "";

    /// <summary>A bit for each preset, by its place in the list. With none set, the name decides.</summary>
    public int Flags;

    public bool CanEnable(string presetName, int mask) => Flags == 0 ? presetName == PresetName : (Flags & mask) != 0;

    public void TryEnable(string presetName, int mask) => Host.Active = CanEnable(presetName, mask);
}
