namespace Dravon;

/// <summary>Any cartel and its members, with the way in or out.</summary>
public sealed class MenuMode_CartelView() : CartelScreen("MenuScene_CartelView")
{
    readonly XUIHeaderStrip uiHeaderStrip = new();
    readonly CartelViewUI viewUI = new();

    public static MetaID ShowCartelID { get; private set; } = MetaID.None;

    public static void ShowWithCartel(MetaID internalID)
    {
        ShowCartelID = internalID;
        MenuController.TransitionToMode(MenuModes.CartelView, internalID);
    }

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        uiHeaderStrip.Bind(Root.Need<UIElement>("Grid: Header Strip"));
        viewUI.Bind(Root, uiHeaderStrip);
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        uiHeaderStrip.Update();
        viewUI.Update();
    }

    public override void Shutdown(MenuController menu)
    {
        viewUI.Shutdown();
        base.Shutdown(menu);
    }

    protected override void Populate()
    {
        viewUI.PrePopulate(showCartelDetails: false);
        viewUI.Load(ShowCartelID, onDetails: () => viewUI.PrePopulate(showCartelDetails: true), PointTutorialArrow);
    }

    protected override void CleanUp() => viewUI.CleanUp();

    /// <summary>The lesson wants a cartel that lets the player in at once.</summary>
    void PointTutorialArrow()
    {
        if (!Lesson.JoinCartel.IsCurrent)
            return;

        var (target, side) = ProfileManager.Instance.CartelData?.Access == MetaCartel.Accessibility.InviteOnly
            ? (ModalTopStripDialog.GetUIBackButton(), UITutorialArrow.Position.Below)
            : (viewUI.GetActionButton(), UITutorialArrow.Position.Above);
        UITutorialArrow.Track(target, side, Lesson.JoinCartel);
    }
}
