/*
 * Gives a full screen its close button, its camera and its handling of the back key. Begin fills
 * the scene through InitMenuScene and only then installs the button handlers; End takes handlers
 * and back key delegate away again. Derived classes add their buttons to the shared Buttons set.
 */
namespace Dravon;

/// <summary>A screen without the strips, which its close button and the back key leave for the one before.</summary>
public abstract class MenuMode_ClubScreen(string modeScene) : MenuMode
{
    XUIButton buttonClose = null!;

    protected XUIButtonSet Buttons { get; } = new();

    protected SceneObject Root => MenuController.GetSceneRootNode(modeScene)!;

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        // Drops what an earlier Awake bound. A derived class must therefore call base.Awake before
        // it binds its own buttons.
        Buttons.Clear();
        buttonClose = Buttons.Bind(Root, "Button: Close", _ => MenuController.TransitionToPreviousMode());
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        base.Begin(menu, previousMode);
        MenuController.UseSceneCamera(modeScene);
        MenuController.EnableSkyboxCamera(true);
        InitMenuScene();
        ModalDialogBase.LayoutCloseButton(buttonClose.GetUIButton());
        Buttons.InstallEventHandlers();
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.EnterUsingBackButton(hide: true);
        menu.PushBackButtonDelegate(OnAndroidBackButton);
        MenuController.ForceUIRootUpdate(modeScene);
    }

    public override void End(MenuController menu, int nextMode)
    {
        Buttons.RemoveEventHandlers();
        menu.PopBackButtonDelegate(OnAndroidBackButton);
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.LeaveUsingBackButton();
        base.End(menu, nextMode);
    }

    protected abstract void InitMenuScene();

    protected override string[] DoEnumerateScenes() => [modeScene];

    void OnAndroidBackButton()
    {
        // The back key does nothing while the UI takes no control events.
        if (UIManager.Instance.ProcessControlEvents)
            MenuController.TransitionToPreviousMode();
    }
}
