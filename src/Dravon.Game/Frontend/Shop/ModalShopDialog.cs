/*
 * Opens, slides and closes the gem shop. InvokeAsync loads the dialog group and the models, then
 * InvokeDialog fills the buttons and, if that worked, Show attaches the handlers and starts the
 * slide. OnStep moves the slide. Closing has two stages: DismissDialogI detaches the handlers and
 * turns the slide round, and OnShutDown, once it is out, hides the dialog and gives cameras,
 * models and fader back. slide.IsShowing tells the stages apart.
 */
using static Dravon.PurchaseManager;
using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon;

/// <summary>The gem shop: five crates, and one gem for a clip or the reward of the free gems quest.</summary>
/// <remarks>It slides up over any screen or dialog, on layers and cameras of its own.</remarks>
public sealed partial class ModalShopDialog : Script
{
    const float HiddenOffset = 1200;
    /// <summary>
    /// Has to match the name of an element under the dialog, because the model is placed into the
    /// element of that name.
    /// </summary>
    const string FreeSlot = "Model0";

    /// <summary>Played on the crate that was taken.</summary>
    public SceneObject? PurchaseEffectSD, PurchaseEffectHD;

    readonly Slide slide = new(HiddenOffset, EaseType.CircEaseOut, EaseType.CircEaseIn);
    readonly ShopModels models = new(Layers.User_Shop3D);
    /// <summary>
    /// The slot that ShowFader returned, kept so that OnShutDown hides the same fader; -1 while
    /// none is held.
    /// </summary>
    int backgroundFaderSlot = -1;
    /// <summary>
    /// Covers the time of loading, when GetIsActive is still false and a second call could
    /// otherwise load the models again.
    /// </summary>
    bool opening;
    CardsWatch cards;
    XUIButton? buttonClose;
    UIElement transitionRoot = null!;
    Routine? priceFetcher;

    /// <summary>
    /// Looked up on first use, and again if the cached root is no longer alive.
    /// </summary>
    UIRoot UiDialogRoot => field = field.Alive ?? Host.GetOrAdd<UIRoot>();

    /// <summary>
    /// Searches through All, because InvokeAsyncI has to find the dialog while GetIsActive is still
    /// false.
    /// </summary>
    public static ModalShopDialog? FetchDialog() =>
        Array.Find(SceneObject.All<ModalShopDialog>(), static dialog => dialog.Host.Name == "UIRoot:ShopDialog");

    /// <summary>From its showing until it has slid out.</summary>
    public static bool GetIsActive() => SceneObject.First<ModalShopDialog>() != null;

    public static void InvokeAsync()
    {
        if (!GetIsActive())
            MenuController.Instance.StartCoroutine(InvokeAsyncI());
    }

    /// <summary>
    /// Slides the shop out even while the controls are off, a state in which OnAndroidBackButton
    /// would refuse.
    /// </summary>
    public static void ForceDismissDialog() => SceneObject.First<ModalShopDialog>().Alive?.DismissDialogI();

    /// <param name="closeShopHandler">Runs only if the shop could not be filled.</param>
    public static void ShowErrorDialog(
        PurchaseErrorCodes errorCode, string errorText, Action<UIControl>? closeShopHandler, Layers defaultLayer)
    {
        // Three codes have a prompt of their own and the others borrow that of Populate. The code
        // itself is passed on unchanged, since StorePrompt runs the handler by it.
        var hasOwnText = errorCode
            is PurchaseErrorCodes.Restricted or PurchaseErrorCodes.Network or PurchaseErrorCodes.PreFailed;
        var prompt = hasOwnText ? errorCode : PurchaseErrorCodes.Populate;
        StorePrompt.ShowError(errorCode, $"{prompt}", errorText, closeShopHandler, defaultLayer);
    }

    /// <summary>
    /// Gives no spot once the shop is sliding out, though the dialog is still active then.
    /// </summary>
    public static HandSpot? SpotFor(Lesson lesson) =>
        lesson == Lesson.FreeGems && SceneObject.First<ModalShopDialog>().Alive is { slide.IsShowing: true } shop
            ? new(shop.Host.Need<UIButton>(FreeButton), UITutorialArrow.Position.AboveBorder)
            : null;

    /// <summary>At once, when the front end is left.</summary>
    internal static void CloseForExit()
    {
        if (SceneObject.First<ModalShopDialog>().Alive is not { } shop)
            return;

        // Detaches the handlers first, then shuts down without waiting for the slide. If the shop
        // was already sliding out, this call does nothing and the next one ends it.
        shop.DismissDialogI();
        shop.OnShutDown();
    }

    protected override void OnStep()
    {
        if (cards.Changes())
            PopulateButtonPrices(); // after one crate, all wait
        // Advance stands first so that it runs on every step; behind the other test the slide
        // would not move while the shop comes in.
        if (slide.Advance(transitionRoot) && !slide.IsShowing)
            OnShutDown();
    }

    static Steps InvokeAsyncI()
    {
        yield return Wait.For(MenuController.Instance.EnsureGroupLoaded("Dialogs"));
        // Tested after the wait, because the dialog may exist only once its group is loaded and
        // another call may have got ahead meanwhile.
        if (FetchDialog().Alive is not { opening: false } shop || GetIsActive())
            yield break;

        shop.opening = true;
        try
        {
            yield return Wait.For(shop.LoadAndInstantiateShopIcons());
            yield return Wait.EndOfFrame;
            shop.InvokeDialog();
        }
        finally
        {
            // Reset even if loading or filling throws, or the shop could not be opened again.
            shop.opening = false;
        }
    }

    static void EnableShopCameras(bool state)
    {
        foreach (var camera in (Camera?[])[MenuController.UIShop2DCamera, MenuController.UIShop2DOverlayCamera])
        {
            if (camera == null || MenuController.MainUICamera.Alive is not { } main)
                continue;

            (camera.Transform.Position, camera.OrthographicSize) = (main.Transform.Position, main.OrthographicSize);
            camera.Host.Active = camera.Enabled = state;
        }
    }

    Steps LoadAndInstantiateShopIcons() => models.Load(
        Host,
        (FreeSlot, FreeGemsWait ? "PF_HUD_ShopGemSack" : "PF_HUD_ShopGemSingle"), ("Model1", "PF_HUD_ShopGemPouch"),
        ("Model2", "PF_HUD_ShopGemBox"), ("Model3", "PF_HUD_ShopGemCrate"), ("Model4", "PF_HUD_ShopGemContainer"),
        ("Model5", "PF_HUD_ShopGemCargoShip"));

    void InvokeDialog()
    {
        // Made once and kept for later openings; its handlers are installed in Show and removed at
        // dismissal.
        buttonClose ??= new(
            Host.Need<UIButton>("Button: Close"), _ => OnAndroidBackButton(), XUIButton.StateType.AnimateBorderColours);
        transitionRoot = Host.Need<UIGrid>("Grid: Transition Root");
        Host.Need<UIScaler>("Grid: Dialog").Enabled = false; // it slides instead
        EnableShopCameras(true);
        PurchaseManager.Instance.PrepareToPurchase();
        AnalyticsDataManager.Instance.SA_VisitShop();
        AnalyticsDataManager.Instance.SetGamePoint(AnalyticsDataManager.GamePoints_uiDialog_Shop, "", 0, 0, "");

        if (PopulateButtons() is not PopulateErrorCodes.Ok and var fault)
        {
            // Show has not run, so there is no slide to end. Closing the message calls OnShutDown,
            // which gives back the cameras and models already taken.
            ShowErrorDialog(PurchaseErrorCodes.Populate, $"{fault}");
            return;
        }

        Show();
        // Comes after Show, because SpotFor finds the button only while the slide is showing.
        if (Lesson.FreeGems.IsCurrent)
            TutorialDialog.DoFreeGems2();
    }

    void Show()
    {
        var menu = MenuController.Instance;
        (UiDialogRoot.Modal, UiDialogRoot.CameraUI) = (true, MenuController.UIShop2DCamera);
        UIHelper.ShowRoot(UiDialogRoot);
        UIUtility.AddClickEvent(Host, OnClickBeside);
        slide.Begin(show: true);
        // Puts the root at its starting place at once, so that the shop is not drawn at its
        // resting place first.
        slide.Advance(transitionRoot);
        backgroundFaderSlot = menu.UIHelper.ShowFader(Layers.User_Shop2D, UiDialogRoot.ZIndex - 1, useDarkFader: false);
        menu.PushBackButtonDelegate(OnAndroidBackButton);
        ModalDialogBase.LayoutCloseButton(buttonClose!.GetUIButton());
        buttonClose!.InstallEventHandlers();
        priceFetcher = Run(PriceFetcher());
        // Brings the layout up to date before CoverCounter measures positions in it.
        UiDialogRoot.ForceUpdate();
        CoverCounter();
        StartPanelFades();
    }

    /// <summary>The shop's own gems light up where the screen below counts them.</summary>
    void CoverCounter()
    {
        var gems = Host.Need<UIElement>("Grid: Gems");
        if (ResourceManager.Instance.GemCounter.Alive is { } counter && counter.GetIsVisibleInHierarchy())
            gems.Offset += UIUtility.Offset(counter, gems) + transitionRoot.Offset;
    }

    /// <summary>
    /// The handler runs for Populate alone, so after a failed purchase the shop stays open.
    /// </summary>
    void ShowErrorDialog(PurchaseErrorCodes errorCode, string errorText) =>
        ShowErrorDialog(errorCode, errorText, _ => OnShutDown(), Layers.User_Shop2DOverlay);

    /// <summary>
    /// The close button and a click beside the shop come here too, so one test covers all three.
    /// </summary>
    void OnAndroidBackButton()
    {
        // The controls are off while a purchase runs, and the key must not get round that.
        if (UIManager.Instance.ProcessControlEvents)
            DismissDialogI();
    }

    void OnClickBeside(Vector2 position) => OnAndroidBackButton();

    void DismissDialogI()
    {
        // A second call while the shop slides out must not pop the back delegate or check the
        // lessons again.
        if (!slide.IsShowing)
            return;

        Stop(priceFetcher);
        MenuController.Instance.PopBackButtonDelegate(OnAndroidBackButton);
        UIUtility.RemoveClickEvent(Host, OnClickBeside);
        buttonClose!.RemoveEventHandlers();
        packButtons.Clear();
        slide.Begin(show: false);
        MenuMode_MainMenu.CheckForLessons();
    }

    void OnShutDown()
    {
        UiDialogRoot.Modal = false;
        UiDialogRoot.Deactivate(setActiveState: false);
        Host.Active = false;
        EnableShopCameras(false);
        // Released here and not at dismissal, so that the models stay visible while the shop
        // slides out.
        models.Release();
        MenuController.Instance.UIHelper.HideFader(backgroundFaderSlot);
        backgroundFaderSlot = -1;
    }
}
