/*
 * Lays out a dialog with a likeness, stat lines and two ways to pay, and leaves the content to
 * virtual methods. InvokeDialog calls Populate, which asks the getters for texts, likeness and
 * prices; clicks come back through the OnClick methods. The two UpdateDetails methods can also be
 * called alone to refresh a price or a countdown. The building icon and the character skin are
 * held only while they are shown: ReleaseLikeness gives them up before a new likeness and at
 * shutdown.
 */
namespace Dravon;

/// <summary>The frame in which one troop or gun is looked at and upgraded: at once for gems, or on a timer.</summary>
/// <remarks>All that depends on the thing shown is asked of the subclass.</remarks>
public abstract class ModalUpgradeDialogBase : ModalDialogBase
{
    const float ModelLight = 0.4f, CharacterLight = 0.8f;
    const float ModelIconScale = 15;
    const float CharacterDepth = 0.4f;

    static readonly Vector3 DefaultCharacterScale = Vector3.One;
    static readonly Vector3 ModelIconOffset = new(0, -10, 180);

    readonly XUIPurchaseButton buttonImmediate = new() { AsksSooner = true };
    Action? onClose;
    XUIButton buttonUpgrade = null!;
    UIGrid gridImmediate = null!, gridUpgrade = null!;
    UIStackPanel stackPanelInfo = null!, stackPanelImmediateCurrency = null!, stackPanelUpgradeCurrency = null!;
    UITextBlock textBlockPrompt = null!, textBlockTime = null!;
    UIBuildingIcon? buildingIcon;
    CharacterViewer? characterViewer;
    Camera? characterCamera;
    Light lightObject = null!;

    /// <summary>Skins are pooled, and the next user expects one as it was made.</summary>
    (Vector3 Position, Vector3 Scale, Vector3 Rotation)? originalCharacterRST;

    /// <summary>
    /// Does nothing if the dialog is gone by the time the scene is loaded.
    /// </summary>
    public static void InvokeAsync(PayloadBase payload, Action? onClose) =>
        InvokeWhenLoaded(ModalQuitDialog.SceneGroupID, FetchDialog, dialog =>
            dialog.Alive?.InvokeDialog(payload, onClose));

    public static ModalUpgradeDialogBase? FetchDialog() => Fetch<ModalUpgradeDialogBase>("UIRoot:TroopInfoDialog");

    public static void DismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <summary>A subclass stores its payload first.</summary>
    /// <param name="onClose">Runs when the dialog has faded out.</param>
    public virtual void InvokeDialog(PayloadBase payload, Action? onClose)
    {
        this.onClose = onClose;
        Host.Active = true;
        // A dialog that is already up keeps its content, though the onClose stored above has
        // replaced the former one.
        if (IsUp)
            return;

        Populate();
        ShowDialog(true);
    }

    /// <summary>
    /// Sealed so that a subclass extends DoBindings instead. An override there has to call the base
    /// version, which finds the elements that Populate writes to.
    /// </summary>
    protected sealed override void BindElements() => DoBindings();

    protected virtual void DoBindings()
    {
        BindCloseButton();
        gridImmediate = Host.Need<UIGrid>("Grid:Immediate");
        // The handlers are virtual, so a click reaches the subclass's version.
        buttonImmediate.Bind(
            gridImmediate.Host.Need<UIButton>("Button:Immediate"),
            OnClickImmediate, OnClickImmediatePrePrompt, OnClickImmediateCancelled);
        // This button is bound by its own class and not through BindButton, so it is added to the
        // dialog's buttons by hand.
        Buttons.Add(buttonImmediate.GetButton());
        stackPanelImmediateCurrency = gridImmediate.Host.Need<UIStackPanel>("StackPanel:Currency");

        gridUpgrade = Host.Need<UIGrid>("Grid:Upgrade");
        buttonUpgrade = BindButton("Button:Upgrade", OnClickTimed);
        stackPanelUpgradeCurrency = gridUpgrade.Host.Need<UIStackPanel>("StackPanel:Currency");
        textBlockPrompt = gridUpgrade.Host.Need<UITextBlock>("TextBlock: Prompt");
        textBlockTime = gridUpgrade.Host.Need<UITextBlock>("TextBlock:Time");

        stackPanelInfo = Host.Need<UIStackPanel>("StackPanel:Info");
        characterViewer = Host.Need<CharacterViewer>("CharacterViewer");
        characterCamera = Host.Need<Camera>("Camera: CharacterCam");
        // Stays off until OnStep finds an active pose in the viewer.
        characterCamera.Enabled = false;
        var eye = characterCamera.Transform;
        // Only the depth is replaced, and it grows with the scale of the interface: a scalar of 1
        // gives -1100, a scalar of 2 gives -2100.
        eye.Position = eye.LocalPosition with { Z = -1000 * UIManager.DefinitionScalar - 100 };
        lightObject = Host.Need<Light>("Directional light: Object");
    }

    /// <summary>May be called again while the dialog is open.</summary>
    protected virtual void Populate()
    {
        Host.Need<UITextBlock>("TextBlock:Title").Text = GetTitle();
        Host.Need<UIGrid>("Grid:Unlocks").SetShown(false);
        ShowLikeness();
        ShowText("TextBlock:TypeInfo", TextManager.MsgOrText(GetTypeText()));
        // Emptied first, since a second Populate would otherwise add its lines below the old ones.
        stackPanelInfo.DestroyChildElements();
        UIInfoDialog.AddStatLines(stackPanelInfo, GetUpgradeVariables() ?? []);

        var alerted = ShowText("TextBlock:Alert", GetAlertText());
        Host.Need<UIGrid>("Grid:Buttons").SetShown(!alerted);
        // With an alert neither price is asked for, so a subclass cannot count on its GetDetails
        // methods having run.
        if (alerted)
            return;

        // Visibility is decided here alone. A later direct call of an UpdateDetails method
        // rewrites a panel's content, but does not show or hide the panel.
        gridImmediate.SetShown(UpdateDetails_Immediate());
        gridUpgrade.SetShown(UpdateDetails_Timed());
    }

    protected virtual string GetTitle() => "";

    protected virtual List<VariableDecorator>? GetUpgradeVariables() => null;

    /// <returns>A text or its key.</returns>
    protected virtual string? GetTypeText() => null;

    /// <returns>Why there is nothing to buy; it stands in place of the buttons.</returns>
    protected virtual string? GetAlertText() => null;

    /// <returns>The asset key of a <see cref="UIBuildingIcon"/>.</returns>
    protected virtual string? GetModelPath(out float modelScale)
    {
        modelScale = 1;
        return null;
    }

    /// <summary>
    /// The out values are used only if this returns true; the default means no character.
    /// </summary>
    protected virtual bool GetCharacterViewerSetup(
        out string skinID, out string skinColour, out string weaponID, out float weaponIndex, out float weaponPose)
    {
        (skinID, skinColour, weaponID, weaponIndex, weaponPose) = ("", "", "", 0, 0);
        return false;
    }

    /// <param name="costs">The gems come last.</param>
    /// <returns>False if this way is not offered at all.</returns>
    protected virtual bool GetDetails_Immediate(
        out List<CommodityAmount> costs, out string buttonText, out bool buttonEnabled)
    {
        (costs, buttonText, buttonEnabled) = ([], "", false);
        return false;
    }

    /// <inheritdoc cref="GetDetails_Immediate"/>
    protected virtual bool GetDetails_Timed(
        out List<CommodityAmount> costs, out TimeSpan duration, out string buttonText, out bool buttonEnabled)
    {
        (costs, duration, buttonText, buttonEnabled) = ([], TimeSpan.Zero, "", false);
        return false;
    }

    /// <summary>
    /// Does nothing unless overridden, as do the three handlers below.
    /// </summary>
    protected virtual void OnClickImmediate(UIControl control)
    {
    }

    /// <summary>A confirmation or the way to the shop is about to open.</summary>
    protected virtual void OnClickImmediatePrePrompt(UIControl control)
    {
    }

    protected virtual void OnClickImmediateCancelled(UIControl control)
    {
    }

    protected virtual void OnClickTimed(UIControl control)
    {
    }

    /// <returns>Whether this way is offered. If not, its panel stays as it is.</returns>
    protected bool UpdateDetails_Immediate()
    {
        // Returns before anything is written if this way is not offered.
        if (!GetDetails_Immediate(out var costs, out var text, out var enabled))
            return false;

        PriceRow.Show(stackPanelImmediateCurrency, costs);
        buttonImmediate.EnableButton(enabled, autoColourText: false);
        buttonImmediate.PopulateForCommodities(costs);
        buttonImmediate.GetButton().SetText(text);
        return true;
    }

    /// <inheritdoc cref="UpdateDetails_Immediate"/>
    protected bool UpdateDetails_Timed()
    {
        if (!GetDetails_Timed(out var costs, out var duration, out var text, out var enabled))
            return false;

        PriceRow.Show(stackPanelUpgradeCurrency, costs);
        // An empty price list is the sign for the time to take the place of the price, as when
        // research is already running.
        ShowTime(duration, alone: costs.Count == 0);
        buttonUpgrade.EnableButton(enabled);
        textBlockPrompt.Text = text;
        return true;
    }

    protected override void OnStep()
    {
        base.OnStep();
        // Checked on each step, so the camera runs only while the character has an active pose.
        characterCamera.Alive?.Enabled = characterViewer != null && characterViewer.GetPoseIsActive();
    }

    protected override void OnShutDown()
    {
        // Done before onClose, so that whatever the caller opens next finds the pooled skin as it
        // was made.
        ReleaseLikeness();
        characterCamera.Alive?.Enabled = false;
        onClose?.Invoke();
    }

    /// <summary>Where nothing is to be paid, the time stands in place of the price, and as large.</summary>
    void ShowTime(TimeSpan duration, bool alone)
    {
        textBlockTime.Text = MenuMode_Helpers.FormatTimeShort(duration);
        var time = gridUpgrade.Host.Need<UIStackPanel>("StackPanel:Time");
        // Alone, the time is shown even at zero, in row 1 at 1.5 times the size. Beside a price it
        // appears only if it is above zero, in row 2 at normal size.
        time.SetShown(alone || duration > TimeSpan.Zero);
        (time.Row, time.Scale) = (alone ? 1 : 2, new(alone ? 1.5f : 1));
    }

    /// <returns>Whether there is anything to show.</returns>
    bool ShowText(string element, string? text)
    {
        // Null counts as empty, and an empty text hides its block. Populate uses the result for
        // the alert to decide about the buttons.
        var block = Host.Need<UITextBlock>(element);
        block.Text = text ?? "";
        block.SetShown(block.Text.Length > 0);
        return block.Text.Length > 0;
    }

    /// <summary>
    /// Shows a character, a building model or neither, as the getters say.
    /// </summary>
    void ShowLikeness()
    {
        // Has to come first, as Pose would otherwise overwrite the saved placement of a skin that
        // was not yet put back.
        ReleaseLikeness();
        // The dimmer light is the starting value; a character raises it below.
        lightObject.Intensity = ModelLight;
        if (GetCharacterViewerSetup(out var skin, out var colour, out var weapon, out var grip, out var pose))
        {
            (lightObject.Intensity, lightObject.Mask) = (CharacterLight, 1 << (int)Layers.User_BlueScreen);
            // The pose waits for the viewer's callback and is skipped if no skin was shown,
            // because then there is nothing to measure or place.
            characterViewer.Alive?.SetSkin(skin, colour, weapon, shown =>
            {
                if (shown)
                    Pose(characterViewer!, grip, pose);
            });
        }

        // Null and empty both mean no model, and the light's mask is left as it is.
        if (GetModelPath(out var size) is not { Length: > 0 } model)
            return;

        buildingIcon = new(model, Host.Need("Image:Type"), ModelIconScale, size, ModelIconOffset, rotate: true);
        lightObject.Mask = 1 << (int)Layers.User_UI3D;
    }

    void Pose(CharacterViewer viewer, float grip, float pose)
    {
        viewer.SetWeaponPose(grip, pose);
        // Saved before Place moves the skin, or the moved values would later be put back as the
        // original ones.
        originalCharacterRST = (viewer.GetSkinPosition(), viewer.GetSkinScale(), viewer.GetSkinRotation());
        // Only z is shifted: a skin at depth 1 goes to 1.4. Scale and rotation are set to fixed
        // values, whatever the skin came with.
        Place(viewer, (viewer.GetSkinPosition() + Vector3.UnitZ * CharacterDepth, DefaultCharacterScale, Vector3.Zero));
    }

    /// <summary>
    /// May be called when nothing is shown; each part is then passed over.
    /// </summary>
    void ReleaseLikeness()
    {
        buildingIcon?.Release();
        // The placement is put back before the viewer releases the skin, while the setters still
        // reach it.
        if (characterViewer != null && originalCharacterRST is { } original)
            Place(characterViewer, original);

        // Both fields are cleared afterwards, so a second call neither releases the icon again nor
        // moves a later skin to an old place.
        characterViewer.Alive?.Release();
        (buildingIcon, originalCharacterRST) = (null, null);
    }

    /// <summary>
    /// Shared by Pose and ReleaseLikeness, so that whatever is changed for the show is also put
    /// back.
    /// </summary>
    static void Place(CharacterViewer viewer, (Vector3 Position, Vector3 Scale, Vector3 Rotation) place)
    {
        viewer.SetSkinPosition(place.Position);
        viewer.SetSkinScale(place.Scale);
        viewer.SetSkinRotation(place.Rotation);
    }

    /// <summary>What a subclass is opened with.</summary>
    public class PayloadBase;
}
