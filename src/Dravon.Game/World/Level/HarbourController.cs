/*
 * Finds ships and barges by dock number, and passes an Invoke of the harbour on to the barge that
 * matters most. GetDock checks the number, and the lookups built on it give null when a link is
 * missing, so a number out of range does no harm there. The Find methods walk the docks from 0 up
 * and give the first that fits, or NoDock.
 */
namespace Dravon;

/// <summary>A quay with a row of docks, at which barges lie.</summary>
/// <remarks>Below each dock stand "ship", whose first child is its barge, and "outline".</remarks>
public sealed class HarbourController : UISelectable
{
    public enum HarbourID { Pvp, Rbase, SeaMines, Unused }

    public const int NoDock = -1;

    [AlsoNamed("id")]
    public HarbourID ID;

    [AlsoNamed("canInvoke")]
    public bool Invokable;

    public bool CanCameraTrack;
    public SceneObject[] Docks = [];

    /// <summary>Where the harbour's message floats; without one it has none.</summary>
    public SceneObject? MessageLocator;

    public override bool CanShowRewards() => false;

    public override bool CanInvoke() => Invokable;

    public override void Invoke()
    {
        // A barge at level 1 goes first, then one under construction, then the others; among
        // equals the lowest dock wins. With no barge to invoke, an active HarbourItem shows the
        // tip through its Tooltip mode, which calls ShowTip and then waits for the dialog to
        // close.
        if (GetBestInvokableBarge().Alive is { } barge)
            barge.Invoke();
        else if (Host.AllBelow<HarbourItem>(inactive: false).FirstOrDefault().Alive is { } item)
            item.SetMode(HarbourItem.Mode.Tooltip);
        else
            ShowTip();
    }

    /// <summary>Tells whose barges dock here.</summary>
    public ModalToolTipDialog? ShowTip() => UIGame.Instance.Alive?.Camera3D.Alive is { } eye
        ? ModalToolTipDialog.ShowTip(
            eye, (MessageLocator.Alive ?? Host).Transform.Position,
            TextManager.Msg(ID == HarbourID.Rbase ? "HARBOURINFO_TooltipRbase" : "HARBOURINFO_Tooltip"),
            ModalToolTipDialog.VerticalLayout.Below)
        : null;

    public int MaxDocks() => Docks.Length;

    public SceneObject? GetDock(int dock) => dock >= 0 && dock < Docks.Length ? Docks[dock].Alive : null;

    public SceneObject? GetShipPlaceholder(int dock) => GetDock(dock).Alive?.Below("ship");

    public SceneObject? GetShipOutline(int dock) => GetDock(dock).Alive?.Below("outline");

    public SceneObject? GetShip(int dock) =>
        GetShipPlaceholder(dock).Alive?.Transform.Alive is { ChildCount: > 0 } berth ? berth.Child(0).Host : null;

    /// <summary>
    /// Does nothing if the dock has no "ship" or the ship is null or destroyed, so passing null
    /// does not empty a dock.
    /// </summary>
    public void SetShip(int dock, SceneObject? ship)
    {
        if (GetShipPlaceholder(dock).Alive is { } berth)
            ship.Alive?.Transform.SetParent(berth.Transform);
    }

    public void SetShipOutlineVisible(int dock, bool visible) => GetShipOutline(dock).Alive?.Active = visible;

    public UIRewardBarge? GetRewardBarge(int dock) => GetShip(dock).Alive?.Get<UIRewardBarge>();

    public int GetBargeSailingIn() => FindBarge(barge => barge.GetMode() == UIRewardBarge.Mode.SailIn);

    /// <summary>
    /// Without the null check, a null commodity would match a barge whose card yields null.
    /// </summary>
    public int FindBargeByRewardResourceCommodity(string? commodity) => FindBarge(
        barge => commodity != null && UIRewardBarge.GetRewardResourceCommodityFromCard(barge.GetCard()) == commodity);

    public int FindBargeByCard(MetaCard? card) => FindBarge(barge => card != null && barge.GetCardID() == card.IID);

    public int FindFreeDock() => FindDock(dock => GetShip(dock) == null);

    /// <summary>One that is open comes first, then one that is being opened.</summary>
    public UIRewardBarge? GetBestInvokableBarge() => Enumerable.Range(0, MaxDocks())
        .Select(GetRewardBarge)
        .Where(barge => barge != null && barge.CanInvoke())
        .MinBy(barge => barge!.GetBargeInfo(out var card, out _, out var level) && level == 1 ? 0
            : card?.UnderConstruction() == true ? 1
            : 2);

    int FindBarge(Func<UIRewardBarge, bool> matches) =>
        FindDock(dock => GetRewardBarge(dock).Alive is { } barge && matches(barge));

    /// <summary>
    /// NoDock is passed as the default because FirstOrDefault would otherwise return 0, which is a
    /// real dock number.
    /// </summary>
    int FindDock(Func<int, bool> matches) => Enumerable.Range(0, MaxDocks()).FirstOrDefault(matches, NoDock);
}
