namespace Dravon;

/// <summary>One lighting: fog, ambient light, sun and sea. It takes effect when its object is switched on.</summary>
public sealed class RenderSettingsComponent : Script
{
    public enum Mode { None, Day, Overcast, Dusk, Night }

    static readonly Dictionary<string, Mode> StringToMode = new()
    {
        ["day"] = Mode.Day,
        ["overcast"] = Mode.Overcast,
        ["dusk"] = Mode.Dusk,
        ["night"] = Mode.Night,
    };

    [AlsoNamed("mode")]
    public Mode LightingMode;

    /// <summary>This is the front end's form of the lighting, not the missions'.</summary>
    public bool ModeEditor;

    public bool Fog;
    public FogMode FogMode = FogMode.ExponentialSquared;
    public Colour FogColour = new(0.5f, 0.5f, 0.5f);
    public float FogDensity = 0.01f;
    public Colour AmbientLightColour = new(0.2f, 0.2f, 0.2f);
    public Colour DirectionalLightColour = new(0.89f, 0.85f, 0.77f);
    public float DirectionalLightIntensity = 1;
    public Colour ShallowWaterColour = new(0.3f, 0.75f, 0.7f);
    public Colour DeepWaterColour = new(0, 0.87f, 1);
    public Colour FoamColour = new(0.8f, 0.95f, 1);
    public Colour VignetteColour = Colour.White;
    public Colour FillLightColour = Colour.Black;

    /// <summary>Of the lamps around the buildings; black while they are out.</summary>
    public Colour LampLightColour = Colour.Black;

    /// <summary>Above 0, fog and light change over this time, and the sea stays as it is.</summary>
    public float BlendTime;

    Tween? blend;

    Light[] Suns => Array.FindAll(Host.AllBelow<Light>(),
        light => light.Host.Name.Equals("directional light", StringComparison.OrdinalIgnoreCase));

    public static IReadOnlyDictionary<string, Mode> GetStringToModeDictionary() => StringToMode;

    public void ApplyToScene()
    {
        blend?.Cancel();
        if (BlendTime > 0)
        {
            Blend();
            return;
        }

        (Atmosphere.Fog, Atmosphere.FogMode, Atmosphere.FogColour, Atmosphere.FogDensity) =
            (Fog, FogMode, FogColour, FogDensity);
        (Atmosphere.Ambient, Atmosphere.Vignette, Atmosphere.Fill) =
            (AmbientLightColour, VignetteColour, FillLightColour);
        Shader.SetGlobal("qorAmbient", AmbientLightColour);
        Shader.SetGlobal("shallowWaterColor", ShallowWaterColour);
        Shader.SetGlobal("deepWaterColor", DeepWaterColour);
        Shader.SetGlobal("foamColor", FoamColour);
        Shader.SetGlobal("lampLight", LampLightColour);
        foreach (var sun in Suns)
            (sun.Colour, sun.Intensity) = (DirectionalLightColour, DirectionalLightIntensity);
    }

    public void CopyFromScene()
    {
        (Fog, FogMode, FogColour, FogDensity) =
            (Atmosphere.Fog, Atmosphere.FogMode, Atmosphere.FogColour, Atmosphere.FogDensity);
        AmbientLightColour = Atmosphere.Ambient;
        foreach (var sun in Suns)
            (DirectionalLightColour, DirectionalLightIntensity) = (sun.Colour, sun.Intensity);
    }

    protected override void OnEnabled() => ApplyToScene();

    protected override void OnDisabled() => blend?.Cancel();

    void Blend()
    {
        var (fogColour, ambient) = (Atmosphere.FogColour, Atmosphere.Ambient);
        var density = Atmosphere.Fog ? Atmosphere.FogDensity : 0;
        var suns = Array.ConvertAll(Suns, sun => (Light: sun, sun.Colour, sun.Intensity));
        Atmosphere.Fog |= Fog;
        Show(0);
        blend = Tween.Value(Host, 0f, 1f, BlendTime, Show).Then(() => Atmosphere.Fog = Fog);

        void Show(float share)
        {
            Atmosphere.FogColour = Colour.Lerp(fogColour, FogColour, share);
            Atmosphere.Ambient = Colour.Lerp(ambient, AmbientLightColour, share);
            if (Atmosphere.Fog)
                Atmosphere.FogDensity = Maths.Lerp(density, Fog ? FogDensity : 0, share);
            foreach (var (light, colour, intensity) in suns)
            {
                light.Colour = Colour.Lerp(colour, DirectionalLightColour, share);
                light.Intensity = Maths.Lerp(intensity, DirectionalLightIntensity, share);
            }
        }
    }
}
