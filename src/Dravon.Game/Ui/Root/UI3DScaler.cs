namespace Dravon;

/// <summary>
/// Marks a model inside the UI, scales it with the definition or its element, and hides it with that element.
/// </summary>
public sealed class UI3DScaler : Script
{
    /// <summary>An element 1000 wide shows the model at its own size.</summary>
    const float ScalePerWidth = 0.001f;

    /// <summary>Scales in every step, not only at the start.</summary>
    public bool ConstantUpdate;

    /// <summary>Scales by the width of the nearest element instead of the definition.</summary>
    public bool UseParentRenderSize;

    static bool manageCamera;
    static int activeCount;
    static Camera? cameraUI3D;

    UIElement? element;
    UIElement? parentElement;
    bool? previousVisibility;
    Vector3 orgScale = Vector3.One;
    Vector2 orgPosition;
    int orgZIndex;

    static UI3DScaler() => GameLoop.OnReset(() => (manageCamera, activeCount, cameraUI3D) = (false, 0, null));

    /// <summary>Has the named camera switched on only while some scaler is enabled.</summary>
    public static void ManageCamera(bool manage, string cameraName)
    {
        if (manage)
            cameraUI3D = Array.Find(SceneObject.All<Camera>(), camera => camera.Name == cameraName);

        EnableCamera(false);
        (manageCamera, activeCount) = (manage, 0);
        if (!manage)
            cameraUI3D = null;
    }

    public static void EnableCamera(bool enabled) => cameraUI3D.Alive?.Enabled = enabled;

    /// <summary>Works from the placement at the start, so it can be repeated.</summary>
    public void DoScale()
    {
        var scale = UseParentRenderSize
            ? parentElement.Alive?.RenderSize.Width * ScalePerWidth ?? 1
            : UIManager.DefinitionScalar;
        if (element != null)
        {
            element.ZIndex = (int)(orgZIndex * scale);
            return;
        }

        Transform.LocalScale = orgScale * scale;
        Transform.LocalPosition = (orgPosition * scale).WithZ(Transform.LocalPosition.Z);
    }

    /// <summary>
    /// Switches the models below the element. The interface's own meshes are their elements' business.
    /// </summary>
    public void SetRenderers(bool state)
    {
        foreach (var renderer in parentElement.Alive?.Host.AllBelow<Renderer>(inactive: false) ?? [])
        {
            if (renderer.Get<UIElement>() == null)
                renderer.Enabled = state;
        }
    }

    protected override void OnStarted()
    {
        parentElement = UIUtility.FindParentElement(Host);
        element = UseParentRenderSize ? null : Get<UIElement>();
        (orgScale, orgPosition) = (Transform.LocalScale, Transform.LocalPosition.XY);
        orgZIndex = element.Alive?.ZIndex ?? 0;

        // A screen that has only just been opened has no sizes yet.
        if (UseParentRenderSize && parentElement != null && parentElement.ArrangeDirty)
            parentElement.Root.Alive?.ForceUpdate();

        DoScale();
    }

    protected override void OnStep()
    {
        if (ConstantUpdate)
            DoScale();

        if (parentElement == null)
            return;

        var visible = parentElement.GetIsVisibleInHierarchy();
        if (visible != previousVisibility)
            SetRenderers(visible);

        previousVisibility = visible;
    }

    protected override void OnEnabled()
    {
        if (manageCamera && activeCount++ == 0)
            EnableCamera(true);
    }

    protected override void OnDisabled()
    {
        activeCount = Math.Max(0, activeCount - 1);
        if (manageCamera && activeCount == 0)
            EnableCamera(false);
    }
}
