/*
 * Shows the cartel whose ID was given to ShowWithCartel, which stores the ID and starts the
 * transition. Populate first draws the view without details, then loads that ID and draws the
 * details once they arrive. For the joining lesson, SpotFor points at the back button if the
 * loaded cartel is invite-only, and otherwise at the view's action button.
 */
namespace Dravon;

/// <summary>Any cartel and its members, with the way in or out.</summary>
public sealed class MenuMode_CartelView() : CartelScreen("MenuScene_CartelView")
{
    readonly XUIHeaderStrip uiHeaderStrip = new();
    readonly CartelViewUI viewUI = new();

    public static MetaID ShowCartelID { get; private set; } = MetaID.None;

    public static void ShowWithCartel(MetaID internalID)
    {
        // Stored before the transition, because Populate takes the ID from here.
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

    /// <summary>The lesson wants a cartel that lets the player in at once.</summary>
    public override HandSpot? SpotFor(Lesson lesson) => lesson != Lesson.JoinCartel ? null
        : ProfileManager.Instance.CartelData?.Access == MetaCartel.Accessibility.InviteOnly
            ? new(ModalTopStripDialog.GetUIBackButton(), UITutorialArrow.Position.Below)
            : new(viewUI.GetActionButton(), UITutorialArrow.Position.Above);

    protected override void Populate()
    {
        // Details stay hidden until the load reports them, so data held for another cartel is not
        // shown under this ID.
        viewUI.PrePopulate(showCartelDetails: false);
        viewUI.Load(ShowCartelID, onDetails: () => viewUI.PrePopulate(showCartelDetails: true));
    }

    protected override void CleanUp() => viewUI.CleanUp();
}
