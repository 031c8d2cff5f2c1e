/*
 * Draws one slot or one choice and passes its click on to the active dialog. Assign is the way in:
 * it frees the old model, notes what the panel holds, then fills in texts, model, costs and the
 * reason for a lock. ShowLocked and ShowLevel overwrite texts that Assign writes, so they have to
 * be called after it. The panel owns its buildingIcon, which is freed at each new Assign and when
 * the panel is disabled. Elements reached through Alive may be missing, and their part is then
 * skipped.
 */
namespace Dravon;

/// <summary>One slot of a building, or one thing to put there: its model, name and price, or why it is locked.</summary>
public sealed class UIHQDefencePanel : Script
{
    const float IconSize = 200;
    const float PulseRate = 4.25f;

    /// <summary>
    /// Both have the same red, green and blue, and A has an alpha of 0, so the pulse fades the
    /// border without changing its hue.
    /// </summary>
    static readonly Colour SelectionColorA = Colour.FromBytes(242, 120, 27, 0);
    static readonly Colour SelectionColorB = Colour.FromBytes(242, 120, 27);

    public UIButton? ButtonSelect, ButtonPurchase;
    public UITextBlock? TextState, TextState2, TextName, TextSubName, TextMessage;
    public UIStackPanel? CommodityPanel;
    public Transform? IconRoot;

    public UIImage? Emblem;

    /// <summary>Shows while the panel is locked.</summary>
    public UIElement? Padlock;

    /// <summary>Shows while the panel is open and empty.</summary>
    public UIElement? Invitation;

    UIBuildingIcon? buildingIcon;
    UIBorder? selectionBorder;
    /// <summary>
    /// Remembered because SetSelected can be called before OnCreated has found the border;
    /// OnCreated then applies it.
    /// </summary>
    bool isSelected;

    public string AttributeFID { get; private set; } = "";

    public bool Locked { get; private set; }

    /// <param name="layer">Another layer than that of the models in the interface.</param>
    public void Assign(
        string attribute, IconPose pose, DefenceChoice.State standing = DefenceChoice.State.Open,
        int layer = UIBuildingIcon.NoLayer)
    {
        // Comes first because the field is overwritten below, and an empty slot makes no new
        // model: the old one would stay on screen with nothing left to free it.
        Release();
        (AttributeFID, Locked) = (attribute, standing != DefenceChoice.State.Open);
        // Null for an empty slot, but also for an ID that has no definition. Both are drawn as
        // empty, while AttributeFID keeps the ID that was given.
        var definition = attribute == AttributeCardDefinition.EmptySlot ? null : DefenceChoice.Definition(attribute);
        Padlock.Alive?.SetShown(Locked);
        Invitation.Alive?.SetShown(!Locked && definition == null);
        Emblem.Alive?.ShowElement(definition?.GetAttackType() ?? DamageElement.Undefined);
        TextName.Alive?.Text = definition?.CardTitle() ?? "";
        if (definition == null)
        {
            TextSubName.Alive?.Text = "";
            ShowEmpty();
            return;
        }

        // A definition of level 0 is shown as level 1.
        ShowLevel(Math.Max(definition.Level, 1));
        ShowState("", "");
        // IconRoot is needed as soon as the panel holds something, unlike the elements that may be
        // missing.
        buildingIcon = new(
            definition.ModelAssetKey, IconRoot!.Host, pose.Scale, IconSize, pose.Offset, pose.Rotation, pose.Rotate,
            rotateSpeed: 1, rotateRange: 40, layer);
        // A locked choice passes an empty list, which still clears the prices of an earlier
        // Assign.
        ShowCosts(Locked ? [] : definition.GetAmmoCosts());
        TextMessage.Alive?.SetShown(Locked);
        if (Locked)
            TextMessage.Alive?.Text = WhyLocked(definition, standing);
    }

    public void ShowLevel(int level) => TextSubName.Alive?.Text = TextManager.Msg("CONTEXTPANEL_Level", level);

    /// <param name="opensAt">The level of the Town Hut.</param>
    public void ShowLocked(int opensAt)
    {
        // The message may have two lines, one for each text. With a single line the second text is
        // empty and gets hidden; a third line would be dropped.
        var lines = TextManager.Msg("HQ_Defences_Locked", ("<VALUE>", opensAt)).Split('\n');
        ShowState(lines[0], lines.ElementAtOrDefault(1) ?? "");
    }

    public void ShowEmpty() => ShowState(TextManager.Msg("HQ_Defences_Empty"), "");

    public void SetSelected(bool selected)
    {
        isSelected = selected;
        selectionBorder.Alive?.SetDrawn(selected);
    }

    /// <summary>
    /// Hides the model without freeing it, so it can be shown again without another Assign.
    /// </summary>
    public void ShowIcon(bool state) => buildingIcon?.Show(state);

    public void Release()
    {
        buildingIcon?.Release();
        buildingIcon = null;
    }

    protected override void OnCreated()
    {
        ButtonSelect.Alive?.OnReleaseEvent += OnSelect;
        ButtonPurchase.Alive?.OnReleaseEvent += OnSelect;
        selectionBorder = Host.Below<UIBorder>("Border:BG");
        SetSelected(isSelected);
    }

    protected override void OnStep()
    {
        if (!isSelected)
            return;

        // Brings the sine from -1..1 to 0..1, the range of the blend: a sine of 0 gives 0.5. One
        // full pulse takes 2π / 4.25, about 1.48 on Clock.Real.
        var pulse = ((float)Math.Sin(PulseRate * Clock.Real) + 1) / 2;
        selectionBorder.Alive?.VertexColour = Colour.Lerp(SelectionColorA, SelectionColorB, pulse);
    }

    /// <summary>
    /// A panel that is enabled again has no model until the next Assign.
    /// </summary>
    protected override void OnDisabled() => Release();

    static string WhyLocked(AttributeCardDefinition attribute, DefenceChoice.State standing)
    {
        if (standing == DefenceChoice.State.NotLoadable)
            return attribute.LoadableBuildingLevelText();

        // Without an island the count is null, and null > 0 is false, so the thing counts as not
        // held.
        var held = MapEditorManager.Instance.EditorIslandCards(refresh: false)?.CountCardsByID(attribute.FriendlyID) > 0;
        // The pattern turns away both null and an empty text, so a locked panel still gets a
        // reason from the fallback.
        return attribute.UpgradeAlertText(MetaCard.WarFactoryPrefix, held) is { Length: > 0 } alert
            ? alert
            : TextManager.Msg("DEFENCES_BuildFirst"); // a gun's ammunition comes with the gun, not from research
    }

    void ShowState(string first, string second)
    {
        TextState.Alive?.Text = first;
        TextState2.Alive?.Text = second;
        TextState2.Alive?.SetShown(second.Length > 0);
    }

    void ShowCosts(List<CommodityAmount> costs)
    {
        if (CommodityPanel == null)
            return;

        // Cleared even when there are no costs, or the rows of the last Assign would remain.
        CommodityPanel.DestroyChildElements();
        foreach (var cost in costs)
        {
            var amount = UIGame.Instance.TemplateCurrencyAmount!.Copy(CommodityPanel.Host);
            amount.Get<UICommodityAmount>()!.Commodity = cost;
        }
    }

    void OnSelect(UIControl control)
    {
        // The click goes to whichever dialog is active, and is dropped if there is none.
        if (!Locked)
            ModalBuildingDefenceDialogBase.ActiveDialog().Alive?.OnPanelClick(this);
    }

    /// <summary>How the model stands in its panel.</summary>
    /// <param name="Rotate">It swings to and fro.</param>
    public readonly record struct IconPose(float Scale, Vector3 Offset, Vector3 Rotation, bool Rotate = true);
}
