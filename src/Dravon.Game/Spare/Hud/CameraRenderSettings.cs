/*
 * Swaps two global values around the drawing of one camera: the fog switch and ambient colour are
 * saved and replaced just before it renders, and written back once it has rendered.
 */
namespace Dravon;

/// <summary>Gives its camera a fog switch and an ambient colour of its own.</summary>
public sealed class CameraRenderSettings : Script
{
    const string Ambient = "qorAmbient";

    public bool NewFogStage;
    public Colour NewAmbientColor = new(0.5f, 0.5f, 0.5f, 1);

    bool previousFogState;
    Vector4 previousAmbientColor;

    protected override void OnEnabled()
    {
        Camera.Rendering += Override;
        Camera.Rendered += Restore;
    }

    protected override void OnDisabled()
    {
        Camera.Rendering -= Override;
        Camera.Rendered -= Restore;
    }

    void Override(Camera camera)
    {
        // The event hands over whichever camera is drawing, so those on other objects are passed
        // over here and in Restore alike; otherwise the saved values would be overwritten between
        // the two.
        if (camera.Host != Host)
            return;

        (previousFogState, previousAmbientColor) = (Atmosphere.Fog, Shader.GetGlobal(Ambient));
        Atmosphere.Fog = NewFogStage;
        Shader.SetGlobal(Ambient, NewAmbientColor);
    }

    void Restore(Camera camera)
    {
        if (camera.Host != Host)
            return;

        Atmosphere.Fog = previousFogState;
        Shader.SetGlobal(Ambient, previousAmbientColor);
    }
}
