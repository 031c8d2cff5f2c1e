namespace Dravon;

/// <summary>
/// The sheets that darken the screen behind dialogs, and the dialog that shows while the server is asked.
/// </summary>
public sealed class UIHelper
{
    const float DefaultFaderDuration = 0.5f;

    static readonly Colour ColourDefaultFaderImage = Colour.FromBytes(22, 12, 4, 150);
    static readonly Colour ColourDarkFaderImage = Colour.FromBytes(22, 12, 4, 222);

    static readonly Layers[] WaitBoxLayers =
    [
        Layers.User_QORUI, Layers.User_QORModalUI, Layers.User_UIBluescreen, Layers.User_Shop2D,
        Layers.User_Shop2DOverlay,
    ];

    /// <summary>A slot stays taken until it has faded out.</summary>
    readonly List<int> activeFaderSlots = [];

    public bool FaderActive => activeFaderSlots.Count > 0;

    static List<UIElementContainer.FaderImage> Faders => MenuController.CommonElements?.UiElement_faderImages ?? [];

    static SceneObject? WaitBox => Helper.FindInChildren(GetWaitDialogGo(), "Border:Wait");

    /// <summary>Takes all touches at once, and shows its spinner only if the wait lasts.</summary>
    /// <param name="visibilityDelaySecs">Negative for the usual delay.</param>
    public static void ShowServerWaitDialog(float visibilityDelaySecs = -1)
    {
        var dialog = GetWaitDialogGo();
        if (dialog == null)
            return;

        ShowRoot(dialog.Get<UIElement>());
        WaitBox.Alive?.SetLayer((int)FrontmostLayer(), below: true);
        MenuMode_Helpers.ForceUpdate(dialog);
        MenuController.Instance.ShowSpinner(true, visibilityDelaySecs);
    }

    /// <summary>There is one dialog for all requests: the first to end hides it.</summary>
    public static void DismissServerWaitDialog()
    {
        var dialog = GetWaitDialogGo();
        if (dialog == null)
            return;

        dialog.Active = false;
        MenuController.Instance.ShowSpinner(false);
    }

    public static void SetWaitDialogBoxVisibility(bool makeVisible) => WaitBox.Alive?.Active = makeVisible;

    /// <summary>Whether the spinner's box shows, which it does only after the delay.</summary>
    public static bool WaitDialogIsActive() => WaitBox.Alive?.ActiveInHierarchy ?? false;

    public static SceneObject? GetWaitDialogGo() => MenuController.CommonElements?.UiElement_waitDialog.Alive?.Host;

    /// <summary>Shows a root, whether its scene's loading has put it to rest or it was only switched off.</summary>
    public static void ShowRoot(UIElement? root)
    {
        (root as UIRoot).Alive?.Activate(setActiveState: false);
        root.Alive?.Host.Active = true;
    }

    public static void AddButtonClickHandler(SceneObject? root, string controlID, Action<UIControl> handler) =>
        Button(root, controlID).Alive?.OnClickEvent += handler;

    public static void RemoveButtonClickHandler(SceneObject? root, string controlID, Action<UIControl> handler) =>
        Button(root, controlID).Alive?.OnClickEvent -= handler;

    public static void AddButtonReleaseHandler(SceneObject? root, string controlID, Action<UIControl> handler) =>
        Button(root, controlID).Alive?.OnReleaseEvent += handler;

    public static void RemoveButtonReleaseHandler(SceneObject? root, string controlID, Action<UIControl> handler) =>
        Button(root, controlID).Alive?.OnReleaseEvent -= handler;

    public static void AddButtonLeaveHandler(SceneObject? root, string controlID, Action<UIControl> handler) =>
        Button(root, controlID).Alive?.OnLeaveEvent += handler;

    public static void RemoveButtonLeaveHandler(SceneObject? root, string controlID, Action<UIControl> handler) =>
        Button(root, controlID).Alive?.OnLeaveEvent -= handler;

    public static void ResetButtonEventsAll(SceneObject? root, string controlID) =>
        Button(root, controlID).Alive?.ResetAllEvents();

    public static void SetTextBlockText(SceneObject? root, string controlID, string text) =>
        MenuMode_Helpers.SetTextBlockText(root, controlID, text);

    /// <returns>-1 if all of that kind are taken.</returns>
    public int FindFreeFaderSlot(bool useDarkFader)
    {
        for (var slot = 0; slot < Faders.Count; slot++)
        {
            if (Faders[slot].IsDark == useDarkFader && !activeFaderSlots.Contains(slot))
                return slot;
        }

        return -1;
    }

    /// <returns>The slot to give to <see cref="HideFader"/>, once; -1 if none was free.</returns>
    public int ShowFader(Layers onLayer, int newFaderZIndex, bool useDarkFader)
    {
        var slot = FindFreeFaderSlot(useDarkFader);
        if (slot < 0)
            return slot;

        activeFaderSlots.Add(slot);
        var (border, _, fader) = Faders[slot];
        border.ZIndex = newFaderZIndex;
        border.VertexColour = useDarkFader ? ColourDarkFaderImage : ColourDefaultFaderImage;
        border.Host.Active = true;
        border.Host.Layer = (int)onLayer;
        fader.Fade(show: true, DefaultFaderDuration);
        ModalBottomStripDialog.DemoteToBehindFader();
        return slot;
    }

    public void HideFader(int faderSlot)
    {
        if (!activeFaderSlots.Contains(faderSlot))
            return;

        var (border, _, fader) = Faders[faderSlot];
        fader.Fade(show: false, DefaultFaderDuration, done: () =>
        {
            border.Host.Active = false; // which gives it its own alpha back
            activeFaderSlots.Remove(faderSlot);
        });
    }

    static Layers FrontmostLayer()
    {
        var (layer, depth) = (Layers.User_QORUI, float.NegativeInfinity);
        foreach (var camera in Camera.All)
        {
            var seen = Array.FindIndex(WaitBoxLayers, candidate => (camera.CullingMask & 1 << (int)candidate) != 0);
            if (camera.Orthographic && camera.Depth > depth && seen >= 0)
                (layer, depth) = (WaitBoxLayers[seen], camera.Depth);
        }

        return layer;
    }

    static UIButton? Button(SceneObject? root, string controlID) => Helper.FindInChildren<UIButton>(root, controlID);
}
