/*
 * Waits until its camera has rendered, grabs the picture, hands it to a material together with the
 * centre, the magnitude and a running time, and paints the mesh with that material. The material
 * is made at the first drawing, kept from frame to frame and destroyed with the script.
 */
namespace Dravon;

/// <summary>Draws a mesh over its camera's picture, with a shader that reads the picture and may bend it.</summary>
public sealed class CameraVertexPostProcess : Script
{
    const float TimeRate = 8;

    public Shader? PostProcessShader;

    /// <summary>In the camera's own space.</summary>
    public Mesh? PostProcessMesh;

    public Vector3 Center;
    public float Magnitude;

    Material? postProcessMaterial;
    float customTime;

    protected override void OnEnabled()
    {
        customTime = 0;
        Camera.Rendered += Process;
    }

    protected override void OnDisabled() => Camera.Rendered -= Process;

    protected override void OnDestroyed() => Destroy(postProcessMaterial);

    void Process(Camera camera)
    {
        if (camera.Host != Host || PostProcessShader == null || PostProcessMesh == null)
            return;

        var material = postProcessMaterial = postProcessMaterial.Alive ?? new Material(PostProcessShader);
        var picture = RenderTarget.Grab();
        material.Set("_RTex", picture);
        material.Set("_CustomTime", customTime);
        material.Set("_CenterX", Center.X);
        material.Set("_CenterY", Center.Y);
        material.Set("_Magnitude", Magnitude);
        Paint.Mesh(PostProcessMesh, Transform.LocalToWorld, material);
        // Given back only after the mesh that reads it has been painted.
        picture.Return();
        // Gains 8 for each second of clock time, but only in frames that are really drawn.
        customTime += TimeRate * Clock.Delta;
    }
}
