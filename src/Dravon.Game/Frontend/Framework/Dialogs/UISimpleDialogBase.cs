using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon;

/// <summary>A dialog of the home island that is made from a template when it is needed, and destroyed after.</summary>
/// <remarks>Its template is built on IslandDialog.prefab.</remarks>
public abstract class UISimpleDialogBase : Script
{
    protected const float BackdropSeconds = 0.5f;
    protected const float BodySeconds = 0.15f;

    /// <summary>From <see cref="PlayClosing"/> until it is destroyed or opened again.</summary>
    public bool Hiding { get; private set; }

    UIElement Backdrop => field = field.Alive ?? Host.Need<UIBorder>("Border:BGTrans");

    UIElement Body => field = field.Alive ?? Host.Need<UIGrid>("Grid:Dialog");

    /// <summary>The copy goes when the front end does.</summary>
    public static SceneObject InstantiateDialog(SceneObject template)
    {
        var dialog = template.Copy(MenuController.CachedInstance.Alive?.Host);
        dialog.Name = template.Name;
        if (dialog.Get<UIRoot>().Alive is { } root)
        {
            var overModels = root.Layer == (int)Layers.User_UIBluescreen;
            root.CameraUI = overModels ? MenuController.UIBluescreenCamera : MenuController.MainUICamera;
        }

        return dialog;
    }

    public static void OnExitUI()
    {
        foreach (var dialog in SceneObject.All<UISimpleDialogBase>(inactive: false))
            dialog.Host.Active = false;
    }

    /// <summary>Darkens the island and pops the dialog up. One that is closing turns round.</summary>
    /// <param name="onShown">Runs when the dialog stands, before the backdrop is at its darkest.</param>
    public void PlayOpening(Action? onShown = null)
    {
        Host.Active = true;
        SetHiding(false);
        Fade(Backdrop, show: true, BackdropSeconds, done: null);
        Fade(Body, show: true, BodySeconds, onShown);
        Body.Host.GetOrAdd<UIScaler>().BeginScaleIn(BodySeconds);
    }

    /// <summary>Does nothing while it is closing already.</summary>
    /// <param name="onGone">Runs when the backdrop has faded and the dialog is destroyed.</param>
    public void PlayClosing(float backdropSeconds = BackdropSeconds, Action? onGone = null)
    {
        if (Hiding)
            return;

        SetHiding(true);
        if (!Host.ActiveInHierarchy)
        {
            TearDown(); // it gets no steps in which to fade
            return;
        }

        Fade(Backdrop, show: false, backdropSeconds, TearDown);

        // Models do not fade, so the body must be gone by itself.
        Fade(Body, show: false, BodySeconds, () => Body.Visibility = UIElement.VisibilityType.Hidden);
        Body.Host.GetOrAdd<UIScaler>().BeginScaleOut(BodySeconds);

        void TearDown()
        {
            Host.Active = false;
            Destroy(Host);
            onGone?.Invoke();
        }
    }

    static void Fade(UIElement element, bool show, float seconds, Action? done) => element.Host.GetOrAdd<UIFader>()
        .Fade(show, seconds, done, show ? EaseType.CubicEaseOut : EaseType.CubicEaseIn);

    void SetHiding(bool hiding)
    {
        Hiding = hiding;
        Body.Visibility = UIElement.VisibilityType.Visible;
        Host.Need<UIButton>("Button:Shield").SetShown(hiding);
    }
}
