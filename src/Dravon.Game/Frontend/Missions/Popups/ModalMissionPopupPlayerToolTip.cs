/*
 * Tells who a player on a ladder is, in a bubble beside the badge, and offers a menu of places to
 * go. ShowTip fetches the dialog and calls InvokeDialog, which stores the player and the mission,
 * fills the elements, shows the dialog, and then places the bubble and animates it in. The menu is
 * built from the stored player at each click. Options that open another screen go through
 * LeaveFor, which uses the stored mission for the way back.
 */
using MemberStats = Dravon.ModalMissionPopupDialogLadder.MemberStats;

namespace Dravon;

/// <summary>
/// A bubble left of a player's badge on a ladder: who it is, and a menu that leads to base and cartel.
/// </summary>
public sealed class ModalMissionPopupPlayerToolTip : ModalDialogBase
{
    const float TransitionDuration = 0.15f, Overlap = 8;
    const int FramesBetweenDismiss = 5;

    MemberStats playerStats = null!;
    string missionUID = "";

    public static ModalMissionPopupPlayerToolTip? FetchDialog() =>
        Fetch<ModalMissionPopupPlayerToolTip>("UIRoot:MissionPopupPlayerToolTip");

    public static void ShowTip(UIElement uiFocus, MemberStats stats, string missionUID) =>
        FetchDialog().Alive?.InvokeDialog(ScreenRoom.AreaOf(uiFocus), stats, missionUID);

    public void InvokeDialog(Rect focus, MemberStats stats, string fromMissionUID)
    {
        // A call while the bubble is up is ignored, so that the stored player stays the one on
        // show and the menu acts on the same person.
        if (IsUp)
            return;

        (playerStats, missionUID) = (stats, fromMissionUID);
        Populate();
        ShowDialogWithoutFader(true);

        // Measured after the texts are in and the dialog is shown, since both can change the
        // bubble's size.
        var bubble = Host.Need<UIElement>("Grid: Root");
        var (size, screen) = (bubble.RenderSize, UiDialogRoot.RenderSize);
        // In the upper half the tops of bubble and badge are level, in the lower half their
        // bottoms. On a screen 1000 high with a bubble of 300, a badge from 100 to 180 puts the
        // bubble's top at 100, one from 800 to 880 puts it at 580.
        var isHigh = focus.Center.Y < screen.Height / 2;
        bubble.OffsetXY = new(
            MathF.Max(0, focus.X - size.Width + UIUtility.AdjustForDefinition(Overlap)),
            Math.Clamp(isHigh ? focus.Y : focus.YMax - size.Height, 0, screen.Height - size.Height));
        // The pivot is the bubble's right corner at the edge that is level with the badge.
        bubble.Pivot = new(1, isHigh ? 0 : 1);

        Audio.Post("Hud/Tutorial_TextBubbleAppear");
        Animate(show: true, TransitionDuration, done: null);
    }

    protected override void BindElements()
    {
        BindButton("Button: Menu", OnClickMenu, XUIButton.StateType.AnimateImageBrightness);
        // Close takes the same path as the back button, so both play the sound and hide the
        // bubble.
        BindButton("Button: Close", _ => OnAndroidBackButton(), XUIButton.StateType.Unknown);
    }

    protected override void OnAndroidBackButton()
    {
        Audio.Post("Hud/Text_Tage_Away");
        ShowDialog(false);
    }

    void Populate()
    {
        var player = playerStats;
        Host.Need<UISystemText>("SystemText: Name").Text = player.Name;
        Write("TextBlock: XP Level", $"{MenuMode_Helpers.GetXPProgressAsLevel(player.XP)}");
        Write("TextBlock: Play Count", MenuMode_Helpers.FormatNumber(player.PlayCount));

        // Both values must be 0 or more; a negative one means there is no league to show, and the
        // grid is hidden.
        if (Show("Grid: League", player is { League: >= 0, Trophies: >= 0 }))
        {
            MenuMode_Helpers.GetLeagueIconsFromIndex(player.League, out var major, out var minor);
            MenuMode_Helpers.SetImageAtlasSprite(Host, "Image: League Major", major);
            MenuMode_Helpers.SetImageAtlasSprite(Host, "Image: League Minor", minor);
            Write("TextBlock: League Name",
                LeaderboardUIManager.Instance.GetLeagueName(player.League, "<MAJOR> <MINOR>"));
            Write("TextBlock: Trophies", MenuMode_Helpers.FormatNumber(player.Trophies));
        }

        if (Show("Grid: Cartel", player.CartelID is { Valid: true }))
        {
            Host.Need<UISystemText>("SystemText: Cartel").Text = player.CartelName;
            MenuMode_Helpers.SetImageAtlasSprite(
                Host, "Image: Cartel", MenuMode_Helpers.GetCartelIconFromIndex(player.CartelIcon));
            Write("TextBlock: Cartel Rank",
                player.CartelRank == MetaCartelRank.Unknown
                    ? ""
                    : MenuMode_Helpers.GetCartelRankAsText(player.CartelRank));
        }

        void Write(string name, string text) => Host.Need<UITextBlock>(name).Text = text;

        // Hands back the flag it applied, so that the caller fills a section's elements just when
        // the section is shown.
        bool Show(string name, bool shown)
        {
            Host.Need<UIElement>(name).SetShown(shown);
            return shown;
        }
    }

    IEnumerable<(string, Action<UIControl>?)> GetMenuOptions(MemberStats player)
    {
        // The player's own badge offers nothing, so the menu opens with the name and an empty
        // list.
        if (player.ProfileID == ProfileManager.Instance.GetAnalID())
            yield break;

        yield return (TextManager.Msg("CHAT_PopUpMenu_ViewBase"),
            _ => LeaveFor(() => MenuMode_IslandInspector.ShowIslandForPlayer(player.ProfileID, -1, -1)));
        // Inviting is called directly and not by way of LeaveFor, so it does not close the open
        // screens as the two views do.
        if (CartelHelpers.GetCanInvitePlayerToCartelByXP(player.CartelID, player.XP))
            yield return (TextManager.Msg("CHAT_PopUpMenu_InviteToJoinCartel"),
                _ => MenuMode_Helpers.InviteToCartel(player.ProfileID));
        if (CartelHelpers.GetCanViewCartel(player.CartelID))
            yield return (TextManager.Msg("CHAT_PopUpMenu_ViewCartel"),
                _ => LeaveFor(() => MenuMode_CartelView.ShowWithCartel(player.CartelID!)));
    }

    void OnClickMenu(UIControl control) => ModalPopupMenuDialog.FetchDialog().Alive?.InvokeDialog(
        ScreenRoom.AreaOf(control).Center, playerStats.Name,
        [.. GetMenuOptions(playerStats)]);

    /// <summary>Closes all that is open. The map will show this ladder again when the player returns.</summary>
    void LeaveFor(Action screen)
    {
        OnAndroidBackButton();
        UIHelper.ShowServerWaitDialog();
        // The callback holds what must wait until the screens are closed. The wait dialog covers
        // the time until then, and is dismissed before the new screen opens.
        MenuController.Instance.RevertToModeViaBackButton(FramesBetweenDismiss, () =>
        {
            UIHelper.DismissServerWaitDialog();
            // Set before the new screen opens, so that the way back is already known there. The
            // mission is read when this runs, not when the option was clicked.
            MenuMode_Archipelago.ReturnTo(new Destination.Island(missionUID));
            screen();
        });
    }
}
