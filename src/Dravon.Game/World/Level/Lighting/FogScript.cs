namespace Dravon;

/// <summary>Tells the shaders of its camera before it draws, and has the trails painted afterwards.</summary>
public sealed class FogScript : Script
{
    const float FieldOfViewScale = 7500;

    static readonly int ParamsId = Shader.Id("cameraParams"), AmbientId = Shader.Id("qorAmbient");

    public bool DrawTrails = true;
    public Vector4 QOR_cameraParams;

    protected override void OnEnabled()
    {
        Camera.Rendering += OnPreRender;
        Camera.Rendered += OnPostRender;
    }

    protected override void OnDisabled()
    {
        Camera.Rendering -= OnPreRender;
        Camera.Rendered -= OnPostRender;
    }

    void OnPreRender(Camera camera)
    {
        if (camera.Host != Host)
            return;

        (QOR_cameraParams.X, QOR_cameraParams.Y) = (camera.FieldOfView, camera.FieldOfView / FieldOfViewScale);
        Shader.SetGlobal(ParamsId, QOR_cameraParams);
        Shader.SetGlobal(AmbientId, Atmosphere.Ambient);
    }

    void OnPostRender(Camera camera)
    {
        if (DrawTrails && camera.Host == Host)
            ShaderManager.Instance.OnPostRender();
    }
}
