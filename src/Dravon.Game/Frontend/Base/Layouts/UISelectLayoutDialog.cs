/*
 * Shows one button per saved layout and acts on the one selected. Select is the hub: it stores
 * selectedKey and redraws the layout buttons and the command buttons from that key, the active
 * game layout and layoutCopySessionSourceID. A touched picture goes through OnClickHoldLayout to
 * Select and, in a copy session, on to the copy question. Editing and cancelling both leave
 * through Exit, which hands a key to the listener given to Show.
 */
using ButtonState = Dravon.XUIButtonHelper.ButtonState;

namespace Dravon;

/// <summary>The saved layouts as pictures: one is chosen to be edited, made active or copied onto another.</summary>
public sealed partial class UISelectLayoutDialog : UISingleDialog<UISelectLayoutDialog>
{
    public SceneObject LayoutButtonTemplate = null!;
    public UIStackPanel UiStackPanelLayouts = null!;
    public UITextBlock UiTextBlockSelectCopyTarget = null!;

    readonly List<LayoutButton> layouts = [];

    XUIButton xuiButtonEditLayout = null!, xuiButtonCopyLayout = null!, xuiButtonSetActiveLayout = null!;
    XUIButton xuiButtonCancelCopyLayout = null!;
    Action<string>? exitAction;
    /// <summary>
    /// Empty only until Initialise selects the layout being edited. In a copy session it can be the
    /// target, so the source is kept apart.
    /// </summary>
    string selectedKey = "";

    static MapEditorManager Editor => MapEditorManager.Instance;

    /// <param name="del">Hears the layout to edit once the dialog has gone; an empty key if the player is done.</param>
    public static void Show(Action<string> del, string[] layoutKeys) =>
        Open(MenuControllerAssets.Instance.UiPrefabs.PrefabLayoutSelect, dialog => dialog.Initialise(del, layoutKeys));

    protected override void SetUp()
    {
        xuiButtonEditLayout = Buttons.Bind(Host, "Button:EditThisLayout", _ => Exit(selectedKey));
        xuiButtonCopyLayout = Buttons.Bind(Host, "Button:CopyLayout", _ => OpenCopySession(selectedKey));
        xuiButtonCancelCopyLayout = Buttons.Bind(Host, "Button:CancelCopyLayout", _ => CloseCopySession());
        xuiButtonSetActiveLayout = Buttons.Bind(Host, "Button:SetActiveLayout", _ => OnClickSetActiveLayout());
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // Reload creates a texture and a material for each button, and these are destroyed here
        // along with the dialog.
        layouts.ForEach(layout => layout.ReleasePicture());
    }

    protected override void OnCancel() => Exit("");

    void Initialise(Action<string> del, string[] layoutKeys)
    {
        exitAction = del;
        // The buttons are made once. A further call renews the listener and the pictures but keeps
        // the first set of keys.
        if (layouts.Count == 0)
        {
            layouts.AddRange(layoutKeys.Select(
                key => new LayoutButton(key, LayoutButtonTemplate.Copy(UiStackPanelLayouts.Host), OnClickHoldLayout)));
        }

        layouts.ForEach(layout => layout.Reload());
        Select(Editor.ActiveEditLayout);
    }

    void Select(string key)
    {
        selectedKey = key;
        // A running session swaps the three command buttons for the cancel button.
        var copying = layoutCopySessionSourceID != null;
        foreach (var layout in layouts)
            layout.Show(layout.Key == key, layout.Key == Editor.ActiveGameLayout, layoutCopySessionSourceID);

        foreach (var button in (XUIButton[])[xuiButtonEditLayout, xuiButtonCopyLayout, xuiButtonSetActiveLayout])
            button.GetUIButton()!.SetDrawn(!copying);
        xuiButtonCancelCopyLayout.GetUIButton()!.SetDrawn(copying);
        // Shown while the source itself is selected, so the prompt goes away once a target is
        // touched. Outside a session the source is null and matches no key.
        UiTextBlockSelectCopyTarget.SetDrawn(key == layoutCopySessionSourceID);
        xuiButtonSetActiveLayout.EnableButton(key != Editor.ActiveGameLayout);
    }

    void OnClickHoldLayout(string key)
    {
        Audio.Post("Hud/Select");
        // The target is selected first, so that it is already marked when the question appears.
        // The source cannot be touched as its own target, because Show disables its button.
        Select(key);
        if (layoutCopySessionSourceID is { } source)
            ConfirmCopyLayout(source, key);
    }

    /// <summary>It is settled at once: the player may close the window right here.</summary>
    void OnClickSetActiveLayout()
    {
        // An invalid layout may be selected and edited, but not made active.
        if (!IslandManager.ProfileLayoutValid(selectedKey))
        {
            MenuMode_Helpers.ShowNotice(
                "LAYOUT_InvalidLayout_Title", "LAYOUT_InvalidLayout_Message", "LAYOUT_InvalidLayout_Button");
            return;
        }

        // Both are switched before the commit is sent, so the layout that is played and the one
        // that is edited stay the same. Select then runs on either result, to move the active
        // marker and disable the button.
        Editor.SetGameLayout(selectedKey);
        Editor.SetEditLayout(selectedKey);
        MenuMode_Helpers.SendBehindWait(
            error =>
            {
                Select(selectedKey);
                if (error)
                    ServerErrorHandler.ProcessServerError();
            },
            done => IslandManager.Instance.CommitLayout(selectedKey, done));
    }

    void Exit(string useLayout) => PlayClosing(BodySeconds, () => exitAction?.Invoke(useLayout));

    /// <summary>One layout's picture with its markers. It owns the picture.</summary>
    sealed class LayoutButton
    {
        const float SelectedScale = 1.2f, GrowSeconds = 0.12f;

        static readonly Colour ActiveFrame = new(0.12f, 0.24f, 0.39f, 1), PlainFrame = new(0.5f, 0.5f, 0.5f, 1);

        readonly SceneObject host;
        readonly XUIButton button;
        readonly UIImage image;
        /// <summary>
        /// The image's first material, kept as the pattern for each new one and as the fallback
        /// when there is no picture.
        /// </summary>
        readonly Material template;

        Material? material;
        Texture? picture;

        public LayoutButton(string key, SceneObject host, Action<string> onTouched)
        {
            (Key, this.host, host.Name) = (key, host, $"Layout:{key}");
            image = host.Need<UIImage>("Image");
            template = image.ImageMaterial!;
            host.Need<UITextBlock>("TextBlock:Number").Text = $"{IslandManager.LayoutIndexFromLayoutKey(key)}";

            button = new XUIButton(host.Get<UIButton>(), null, XUIButton.StateType.AnimateBorderColoursTween);
            button.SetTweenScaleValues(SelectedScale, tweenDelay: 0, GrowSeconds);
            button.SetHoldEventHandler(_ => onTouched(key));
            button.InstallEventHandlers();
            button.SetIsRadioButton();
        }

        public string Key { get; }

        /// <summary>Without a picture file the stand-in behind the image shows through.</summary>
        public void Reload()
        {
            host.Need<UIElement>("Grid: WarningIcon").SetDrawn(!IslandManager.ProfileLayoutValid(Key));
            // The old pair must go before the fields are overwritten, or nothing would be left to
            // destroy it by.
            ReleasePicture();
            picture = MapEditorManager.LoadLayoutTexture(Key);
            // Each button needs a material of its own, since a picture set on the shared template
            // would appear on the others too.
            material = picture == null ? null : new Material(template) { MainTexture = picture };
            image.ImageMaterial = material.Alive ?? template;
            image.SetDrawn(picture != null);
        }

        /// <summary>
        /// Leaves the fields pointing at destroyed objects, so the caller must either assign them
        /// anew, as Reload does, or be done with the button.
        /// </summary>
        public void ReleasePicture()
        {
            Destroy(material);
            Destroy(picture);
        }

        /// <param name="copySource">Null unless the target of a copy is being chosen.</param>
        public void Show(bool selected, bool active, string? copySource)
        {
            // Outside a copy session copySource is null, so no button is the source and none gets
            // the target marker.
            var isSource = Key == copySource;
            host.Need<UIElement>("Border:Active").SetDrawn(active);
            host.Need<UIElement>("Grid: CopyTarget").SetDrawn(copySource != null && !isSource);
            // The look of the previous call is cleared first, as the same button is redrawn on
            // each selection. Disabling and the pressed skin come last, so that the reset does not
            // undo them.
            button.EnableButton();
            button.DeselectRadioButton();
            // The active frame needs both: an active layout that is not selected has the plain
            // frame and only its marker.
            button.SetBorderColour(selected && active ? ActiveFrame : PlainFrame);
            button.EnableButton(!isSource);
            if (selected && !isSource)
                button.Skin(ButtonState.Pressed);
        }
    }
}
