namespace Dravon;

/// <summary>Named lightings of a scene, which also switch the objects that belong to them.</summary>
public sealed class LightingSettings : Component
{
    const int ShaderDetail = 300;

    public List<LightingPreset> Presets = [];

    LightingEnabler[] Enablers => ParentTransform().Alive?.Host.AllBelow<LightingEnabler>() ?? [];

    public Transform? ParentTransform() => Transform.Parent.Alive?.Parent.Alive?.Parent;

    public void TryApply(string presetName)
    {
        Shader.MaxDetail = ShaderDetail;
        foreach (var enabler in Enablers)
            enabler.TryEnable(presetName, MaskOf(presetName));
        foreach (var preset in Presets)
            preset.TryApply(presetName);
    }

    /// <summary>Destroys what belongs to other presets only.</summary>
    public void ReleaseUnused(string presetName)
    {
        foreach (var enabler in Enablers.Where(enabler => !enabler.CanEnable(presetName, MaskOf(presetName))))
            Destroy(enabler.Host);
    }

    /// <summary>An unknown name has the highest bit.</summary>
    int MaskOf(string presetName) => 1 << Presets.FindIndex(preset => preset.Name == presetName);
}
