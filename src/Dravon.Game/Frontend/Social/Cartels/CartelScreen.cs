namespace Dravon;

/// <summary>What the four cartel screens share: one scene, entered on top of another screen and left by Back.</summary>
public abstract class CartelScreen(string modeScene) : MenuMode
{
    protected SceneObject Root => MenuController.GetSceneRootNode(modeScene)!;

    public sealed override void Begin(MenuController menu, int previousMode)
    {
        base.Begin(menu, previousMode);
        MenuController.UseSceneCamera(modeScene);
        ModalTopStripDialog.ShowBackButton(onClick: null);
        ModalBottomStripDialog.EnterUsingBackButton(hide: true);
        MenuController.EnableSkyboxCamera(true);
        Populate();
        MenuController.ForceUIRootUpdate(modeScene);
    }

    public sealed override void End(MenuController menu, int nextMode)
    {
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.LeaveUsingBackButton();
        CleanUp();
        base.End(menu, nextMode);
    }

    protected abstract void Populate();

    protected abstract void CleanUp();

    protected sealed override string[] DoEnumerateScenes() => [modeScene];
}
