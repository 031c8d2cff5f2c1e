namespace Dravon;

/// <summary>Opens the layout editor, from the level of the headquarters that brings it.</summary>
public sealed class UIEditLayoutButton : Script
{
    readonly XUIButton button = new();
    CardsWatch cards;

    static UIEditLayoutButton? Instance { get; set; }

    protected override void OnCreated() => button.Bind(Get<UIButton>(), _ => OnClickAction(), XUIButton.StateType.AnimateBorderColours);

    protected override void OnEnabled()
    {
        Instance = this;
        button.InstallEventHandlers();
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
        button.RemoveEventHandlers();
    }

    public static UIButton? GetButton() => Instance.Alive?.button.GetUIButton();

    public static bool GetIsVisible() =>
        MenuController.GetMode() == MenuModes.MainMenu && MetaConstsManager.MetaConsts.LayoutEditorEnabled
        && ProfileManager.Instance.GetHQLevel() >= MetaConstsManager.MetaConsts.LayoutEditorUnlockLevel;

    void Refresh() => button.GetUIButton()!.SetDrawn(GetIsVisible());

    static void OnClickAction()
    {
        if (GetIsVisible())
            MenuController.TransitionToMode(MenuModes.LayoutEditor);
    }
}
