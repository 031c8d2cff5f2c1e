namespace Dravon;

/// <summary>Ambient light and fog under a name.</summary>
public sealed class LightingPreset
{
    public string Name = "Preset 1";
    public Colour AmbientLightColour = new(0.2f, 0.2f, 0.2f);
    public Colour FogColour = new(0.2f, 0.2f, 0.2f);
    public float FogDensity = 0.01f;

    public void TryApply(string presetName)
    {
        if (presetName != Name)
            return;

        Atmosphere.Ambient = AmbientLightColour;
        Shader.SetGlobal("qorAmbient", AmbientLightColour);
        (Atmosphere.Fog, Atmosphere.FogMode) = (true, FogMode.ExponentialSquared);
        (Atmosphere.FogColour, Atmosphere.FogDensity) = (FogColour, FogDensity);
    }
}
