namespace Dravon;

/// <summary>Opens the layout editor, from the level of the headquarters that brings it.</summary>
public sealed class UIEditLayoutButton : UIHomeButton
{
    CardsWatch cards;

    static UIEditLayoutButton? Instance { get; set; }

    protected override void OnCreated() => Button.Bind(Get<UIButton>(), _ => OnClickAction(), XUIButton.StateType.AnimateBorderColours);

    protected override void OnEnabled()
    {
        Instance = this;
        base.OnEnabled();
        Refresh();
    }

    protected override void OnStep()
    {
        if (cards.Changes())
            Refresh();
    }

    protected override void OnDisabled()
    {
        Instance = null;
        base.OnDisabled();
    }

    public static UIButton? GetButton() => Instance.Alive?.Button.GetUIButton();

    public static bool GetIsVisible() =>
        MenuController.GetMode() == MenuModes.MainMenu && MetaConstsManager.MetaConsts.LayoutEditorEnabled
        && ProfileManager.Instance.GetHQLevel() >= MetaConstsManager.MetaConsts.LayoutEditorUnlockLevel;

    void Refresh() => Button.GetUIButton()!.SetDrawn(GetIsVisible());

    static void OnClickAction()
    {
        if (GetIsVisible())
            MenuController.TransitionToMode(MenuModes.LayoutEditor);
    }
}
