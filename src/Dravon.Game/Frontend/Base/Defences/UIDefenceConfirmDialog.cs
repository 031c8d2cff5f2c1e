namespace Dravon;

/// <summary>Shows a gun or a mech with its price, and asks whether to put it up. It tells the server nothing.</summary>
/// <remarks>It covers the models of the dialog behind it, so its own model has a camera above all the interface.</remarks>
public sealed class UIDefenceConfirmDialog : UISingleDialog<UIDefenceConfirmDialog>
{
    public UITextBlock TextBlockPrompt = null!, TextBlockDescription = null!;
    public UIButton UiButtonConfirm = null!;
    public UIHQDefencePanel ItemPanel = null!;
    public UIBorder UpgradeBorder = null!;
    public UIVariableDecorator DecoratorATK = null!, DecoratorHP = null!;

    readonly XUIPurchaseButton buttonConfirm = new();
    Action<bool>? exitAction;

    /// <param name="headquarters">Where it would stand.</param>
    /// <param name="standing">What the slot has now, and loses. If that is the same, it can only be looked at.</param>
    /// <param name="exitAction">Hears whether the player agreed.</param>
    public static void Show(
        string attribute, MetaCard headquarters, string standing, UIHQDefencePanel.IconPose pose, Action<bool> exitAction) =>
        Open(
            MenuControllerAssets.Instance.UiPrefabs.PrefabDefenceConfirm,
            dialog => dialog.Initialise(attribute, headquarters, standing, pose, exitAction));

    public static void Hide() => Dialog.Alive?.PlayClosing(BodySeconds);

    protected override void SetUp()
    {
        buttonConfirm.Bind(UiButtonConfirm, _ => Exit(true), OnPreConfirm, OnPreConfirm, OnCancelConfirm);
        Buttons.Add(buttonConfirm.GetButton());
    }

    protected override void OnCancel() => Exit(false);

    void Initialise(
        string id, MetaCard headquarters, string standing, UIHQDefencePanel.IconPose pose, Action<bool> onExit)
    {
        var attribute = DefenceChoice.Definition(id)!;
        exitAction = onExit;
        TextBlockPrompt.Text = TextManager.Msg("DEFENCES_Confirm_Prompt", ("<NAME>", attribute.CardTitle()));
        TextBlockDescription.Text = attribute.CardDesc();
        ItemPanel.Assign(id, pose, layer: (int)Layers.User_BlueScreen);
        buttonConfirm.ShowLoadPrice(attribute, ammoLeft: 0, "DEFENCES_Equip");
        buttonConfirm.EnableButton(standing != id);
        var isTaken = standing != AttributeCardDefinition.EmptySlot;
        UpgradeBorder.SetShown(isTaken);
        if (isTaken)
        {
            UpgradeBorder.Host.Need<UITextBlock>("TextBlock:Alert").Text = standing == id
                ? TextManager.Msg("DEFENCES_AlreadyEquipped")
                : TextManager.Msg("DEFENCES_Replaces", ("<NAME>", DefenceChoice.Definition(standing)!.CardTitle()));
        }

        DecoratorHP.Get<UIElement>()!.SetShown(DefenceSlots.IsMech(id));
        DecoratorHP.ShowHitPoints("INFODIALOG_HitPoints", attribute.GetHitPoints(headquarters));
        DecoratorATK.ShowAttack(attribute.GetDamagePerSecond(headquarters), attribute.GetDeckColour());
    }

    void OnPreConfirm(UIControl control) => ItemPanel.ShowIcon(false);

    void OnCancelConfirm(UIControl control) => ItemPanel.ShowIcon(true);

    void Exit(bool answer)
    {
        exitAction?.Invoke(answer);
        Hide();
    }
}
