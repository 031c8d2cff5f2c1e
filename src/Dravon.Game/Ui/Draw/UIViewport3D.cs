namespace Dravon;

/// <summary>
/// Shows what a camera sees inside an element: straight on the screen, or through a texture that can be clipped.
/// </summary>
public sealed class UIViewport3D : UIDecorator
{
    public enum CameraLockType
    {
        Free,

        /// <summary>The field of view is fitted to the element.</summary>
        LockToElement,

        /// <summary>The camera's distance is fitted to the element.</summary>
        LockToElementKeepFOV,
    }

    public enum RenderModeType
    {
        Camera,
        RenderTexture,
    }

    readonly UIDrawing drawing;
    Shader? renderShader;
    RenderTarget? renderTexture;
    bool viewCameraEnabled = true;

    /// <summary>Holds the children, so that they do not share the element's scale.</summary>
    SceneObject? descaler;

    public UIViewport3D() => drawing = new(this);

    public Camera? ViewCamera { get; set => Set(ref field, value); }

    public CameraLockType CameraLock { get; set => Set(ref field, value); }

    public SortMode SortMode { get; set => Set(ref field, value); }

    public RenderModeType RenderMode { get; set => Set(ref field, value); }

    /// <summary>The side of the square texture, in SD pixels.</summary>
    [AlsoNamed("renderSize")]
    public int RenderTextureSize { get; set => Set(ref field, value); } = 1024;

    public Shader? RenderShader
    {
        get => renderShader = renderShader.Alive ?? Shader.Named(UIShaders.Diffuse);
        set => Set(ref renderShader, value);
    }

    /// <summary>Meant for whoever authors the scene; it changes nothing in play.</summary>
    public bool EditorPreview { get; set => Set(ref field, value); } = true;

    /// <summary>Fit and render the camera in the step, not in the late step.</summary>
    public bool EarlyCameraUpdate { get; set; }

    public override bool HasMesh => true;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UIViewport3D))
            return;

        Subscribe<UIViewport3D>(nameof(ViewCamera), viewport => viewport.OnViewCamera());
        Subscribe<UIViewport3D>(nameof(RenderMode), viewport => viewport.OnRenderMode());
        Subscribe<UIViewport3D>(
            [nameof(RenderTextureSize), nameof(RenderShader)], viewport => viewport.OnRenderRecreate());
    }

    protected override void OnStarted()
    {
        if (ViewCamera == null)
            return;

        OnViewCamera();
        if (RenderMode == RenderModeType.Camera)
            ViewCamera.Host.Active = true;
        else
            OnRenderMode();
    }

    protected override void OnStep()
    {
        if (descaler != null)
        {
            descaler.Transform.LocalScale = Vector3.One / Vector3.Max(Transform.WorldScale, new(1e-4f));
            MoveChildren(Transform, descaler.Transform);
        }

        if (EarlyCameraUpdate)
            DoUpdate();
    }

    protected override void OnLateStep()
    {
        if (!EarlyCameraUpdate)
            DoUpdate();
    }

    protected override void OnDestroyed()
    {
        descaler = null; // it goes with the element, and its children with it
        DestroyRenderObjects();
        base.OnDestroyed();
    }

    public void CreateRenderObjects()
    {
        if (RenderMode != RenderModeType.RenderTexture || ViewCamera == null)
            return;

        if (renderTexture == null)
        {
            var side = int.Max(1, UIUtility.AdjustForDefinition(RenderTextureSize));
            renderTexture = new RenderTarget(side, side);
            InvalidateMesh();
        }

        ViewCamera.Target = renderTexture;
        if (descaler != null || Transform.WorldScale == Vector3.One)
            return;

        descaler = new SceneObject("Descaler") { Layer = Host.Layer };
        descaler.Transform.SetParent(Transform, keepWorld: false);
    }

    public void DestroyRenderObjects()
    {
        ViewCamera.Alive?.Target = null;
        Destroy(renderTexture);
        renderTexture = null;
        drawing.CleanUp(releaseComponents: true, immediate: false);
        if (descaler == null)
            return;

        MoveChildren(descaler.Transform, Transform);
        Destroy(descaler);
        descaler = null;
    }

    /// <summary>Fits the camera to the element, and renders it if it draws into the texture.</summary>
    public void DoUpdate()
    {
        var camera = ViewCamera;
        if (camera == null || Root == null)
            return;

        // In the world with y down: an upright element has a negative height.
        var rect = UIUtility.CalculateRenderRect(this, uiSpace: false);
        if (rect.Height == 0)
            return;

        if (CameraLock != CameraLockType.Free)
            LockCamera(camera, rect);

        var view = UIManager.AspectCorrecUIReferenceSize;
        var viewport = new Rect(
            rect.X / view.Width,
            (view.Height - rect.Y + rect.Height) / view.Height,
            rect.Width / view.Width,
            -rect.Height / view.Height);
        camera.SortMode = SortMode;
        camera.Target = null;
        if (RenderMode == RenderModeType.RenderTexture && ActiveClipStatus != UIClipper.ClipStatus.Total
            && GetIsVisibleInHierarchy())
        {
            // The square texture holds the view squeezed, and the quad stretches it back.
            CreateRenderObjects();
            camera.Viewport = new(0, 0, 1, 1);
            camera.Aspect = RenderSize.Width / RenderSize.Height;
            camera.Render();
            camera.ResetAspect();
        }

        camera.Viewport = viewport;
    }

    protected override void BuildMesh(UIClipper.ClipStatus clipStatus)
    {
        if (renderTexture == null || RenderShader == null || !drawing.IsShown(clipStatus))
        {
            drawing.SharedMesh.Alive?.Clear();
            return;
        }

        var mesh = drawing.Obtain(UIDrawing.OwnMaterial, castShadows: false, receiveShadows: false);
        var imageMaterial = drawing.Use(RenderShader, UIDrawing.OwnMaterial, Colour.White);
        imageMaterial.MainTexture = renderTexture;
        UIShaders.UseVertexColours(imageMaterial, false);
        UIMeshBuffer.WriteBox(mesh, this, clipStatus, UIQuad.BoxOf(this), new(0, 0, 1, 1), Colour.White);
    }

    void LockCamera(Camera camera, Rect rect)
    {
        var eye = camera.Transform;
        eye.LocalPosition = new(0, 0, eye.LocalPosition.Z);
        if (CameraLock == CameraLockType.LockToElementKeepFOV)
        {
            var distance = -rect.Height / 2 / MathF.Tan(float.DegreesToRadians(camera.FieldOfView) / 2);
            eye.Position = eye.Position with { Z = Transform.Position.Z + distance };
        }
        else
        {
            var depth = eye.Position.Z - Transform.Position.Z;
            camera.FieldOfView = 2 * float.RadiansToDegrees(MathF.Atan(rect.Height / 2 / depth));
        }
    }

    void OnViewCamera()
    {
        if (ViewCamera != null)
            viewCameraEnabled = ViewCamera.Host.ActiveInHierarchy;
    }

    void OnRenderMode()
    {
        if (ViewCamera == null)
            return;

        ViewCamera.Enabled = RenderMode == RenderModeType.Camera;
        if (RenderMode == RenderModeType.RenderTexture)
        {
            CreateRenderObjects();
            return;
        }

        ViewCamera.Host.Active = viewCameraEnabled;
        DestroyRenderObjects();
    }

    void OnRenderRecreate()
    {
        DestroyRenderObjects();
        CreateRenderObjects();
    }

    /// <summary>Each keeps its place in the world and its own scale.</summary>
    static void MoveChildren(Transform from, Transform to)
    {
        for (var i = 0; i < from.ChildCount;)
        {
            var child = from.Child(i);
            if (child == to)
            {
                i++;
                continue;
            }

            var scale = child.LocalScale;
            child.SetParent(to);
            child.LocalScale = scale;
        }
    }
}
