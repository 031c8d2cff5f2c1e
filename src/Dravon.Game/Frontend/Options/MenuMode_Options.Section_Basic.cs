/*
 * Shows the captain's level, name, cartel and account state, and animates the experience bar.
 * Populate takes a snapshot in which the shown and the target values are equal; OnCardsChanged
 * then moves the target alone, and Update carries the bar towards it frame by frame. While the bar
 * lags behind, level-ups are blocked in ModalTopStripDialog; MoveBar lifts the block once the bar
 * is full, and the OnLevelUp event takes a new snapshot. Renaming and the sign-in label are also
 * settled in Update, by polling. CleanUp has to follow Populate, as it removes the listener and
 * the block.
 */
using static Dravon.ProfileManager.ProfilePermutationEnum;

namespace Dravon;

public sealed partial class MenuMode_Options
{
    public sealed partial class PageProfile
    {
        /// <summary>Who the captain is: level, name, cartel, standing as a guest, and account.</summary>
        /// <remarks>A level-up is held back until the bar has been seen to fill.</remarks>
        sealed class Section_Basic : SectionBase
        {
            readonly SceneObject root;
            readonly UITextBlock uiTextBlockLevel, uiTextBlockXP;
            readonly UISystemText uiSystemTextName;
            readonly UIImage uiImageXP, uiImageVIP;
            readonly UIElement uiElementCartel;
            readonly XUIButton buttonGameCenterGoogle;
            /// <summary>
            /// The current values are what the bar shows, the target values where it is heading.
            /// animRequiredForNext belongs to the current level, and zero there means the top
            /// level.
            /// </summary>
            int animCurrentLevel, animTargetLevel, animRequiredForNext;
            long animCurrentProgress, animTargetProgress;

            /// <summary>What the bar covers in a second.</summary>
            long animDeltaProgress;

            /// <summary>
            /// Null means that the label has yet to be set. It equals neither true nor false, so
            /// the next Update writes the text.
            /// </summary>
            bool? shownAsSignedIn;
            TextEntry? nameEntry;

            public Section_Basic(SceneObject root, XUIButtonSet buttons)
            {
                this.root = root;
                uiTextBlockLevel = root.Need<UITextBlock>("TextBlock: Level");
                uiTextBlockXP = root.Need<UITextBlock>("TextBlock: XP");
                uiSystemTextName = root.Need<UISystemText>("SystemText: Name");
                uiImageXP = root.Need<UIImage>("Image: XP");
                uiImageVIP = root.Need<UIImage>("Image: VIP");
                uiElementCartel = root.Need<UIElement>("DockPanel: Cartel");
                buttonGameCenterGoogle = buttons.Bind(root, "Button: GameCenterGoogle", _ => OnClickGameCenterGoogle());
                buttons.Bind(root, "Button: Menu", _ => OnClickMenu(), XUIButton.StateType.AnimateImageBrightness);
                buttons.Bind(root, "Button:GP_Achievements", _ => SocialLeaderboards.ShowAchievementsUI());
                buttons.Bind(root, "Button:GP_Leaderboards", _ => SocialLeaderboards.ShowXPLeaderboardUI());
                buttons.Bind(root, "Button: Rename", _ => OnClickRename());
            }

            static QORVessaSocialHelper Services => QORVessaSocialHelper.Instance;

            public override void Populate()
            {
                // The section listens until CleanUp takes the same handler off again.
                EventManager.AddListener("OnLevelUp", OnHeroLevelUp);
                PopulateLevelAndXP();
                PopulateCartel();

                var isVIP = VIPManager.Instance.GetPlayerVIPStatus(out var vipLevel);
                uiImageVIP.SetShown(isVIP);
                uiImageVIP.AtlasSprite = VIPManager.Instance.GetVIPLevelAtlasSprite(vipLevel);
                shownAsSignedIn = null;
            }

            public override void Update()
            {
                // The level is compared as well, because a bar that is already full when a level
                // is gained has no way to go, yet MoveBar must still run to lift the block.
                if (animCurrentProgress < animTargetProgress || animCurrentLevel < animTargetLevel)
                    MoveBar();
                // An entry that is no longer visible has been closed, by the player or by
                // OnClickRename. Rename clears the field, so each entry is handled once.
                if (nameEntry is { Visible: false })
                    Rename(nameEntry);
                // Leaves early while the label is right, so work needed in each frame belongs
                // above this line.
                if (shownAsSignedIn == Services.IsUserAuthenticated)
                    return;

                var signedIn = Services.IsUserAuthenticated;
                shownAsSignedIn = signedIn;
                buttonGameCenterGoogle.SetText(TextManager.Msg(
                    signedIn ? "OPTIONS_GameCenterGoogle_ButtonText_On" : "OPTIONS_GameCenterGoogle_ButtonText_Off"));
            }

            /// <summary>
            /// Sets a new goal without touching what is shown. Lower values than the shown ones
            /// change nothing here; they appear with the next snapshot.
            /// </summary>
            public override void OnCardsChanged()
            {
                var before = (animTargetLevel, animTargetProgress);
                MenuMode_Helpers.GetHeroXPProgress(out var level, out long progress, out _, out _);
                // On a gained level the goal is the end of the present bar, not the progress
                // within the new level. Showing level 4 at 70 of 100 when level 5 with 20 arrives
                // gives the target (5, 100): the bar runs from 70 to 100, and the 20 appears with
                // the next snapshot.
                if (level > animCurrentLevel)
                    (animTargetLevel, animTargetProgress) = (level, animRequiredForNext);
                else if (level == animCurrentLevel && progress > animCurrentProgress)
                    (animTargetLevel, animTargetProgress) = (level, progress);
                // The speed is the distance left when the goal moves, here 30 a second for 70 to
                // 100. Setting it on every call would shrink it as the bar gets closer, and the
                // bar would crawl.
                if (before != (animTargetLevel, animTargetProgress))
                    animDeltaProgress = animTargetProgress - animCurrentProgress;
            }

            public override void CleanUp()
            {
                // Text still in the entry is dropped here, since Rename isn't called for it.
                // Whoever wants it to count must let Update run first.
                nameEntry?.Close();
                nameEntry = null;
                EventManager.RemoveListener("OnLevelUp", OnHeroLevelUp);
                // PopulateLevelAndXP set the block, and without this it would outlast the section.
                ModalTopStripDialog.BlockLevelUps(false);
            }

            static void OnClickMenu()
            {
                // Set before the change of mode, so the cartel screen finds it. A captain without
                // a cartel passes None.
                MenuMode_Cartel.ShowCartelID = Profile.GetProfile().CartelUID ?? MetaID.None;
                MenuController.TransitionToMode(MenuModes.Cartel);
            }

            static void OnClickGameCenterGoogle()
            {
                var signedIn = Services.IsUserAuthenticated;
                // Each direction has its own setting for whether the status dialog comes first.
                // The state is read once, so the choice and the dialog agree.
                if (signedIn ? Tunables.ShowProfileStatusDialogToDisconnect : Tunables.ShowProfileStatusDialogToConnect)
                    ShowProfileLinkedStatus(signedIn);
                else if (signedIn)
                    RequestSocialAccountSignOut();
                else
                    RequestSocialAccountSignIn();
            }

            static void RequestSocialAccountSignOut()
            {
                // Checked here as well as in the dialog, because a click can also come straight
                // from OnClickGameCenterGoogle.
                if (Tunables.AllowGoogleSignOut)
                    Services.SignOut();
            }

            static void RequestSocialAccountSignIn()
            {
                // The callback ignores its three arguments, so the wait dialog goes away whatever
                // the outcome. The label follows later, through the poll in Update.
                UIHelper.ShowServerWaitDialog();
                Services.SignIn(
                    (_, _, _) => UIHelper.DismissServerWaitDialog(),
                    QORVessaSocialHelper.InitCallbackStage.AfterInitComplete, forceSignInPage: true);
            }

            static void ShowProfileLinkedStatus(bool signedIn)
            {
                if (ModalGenericDialog.FetchDialog().Alive is not { } box)
                    return;

                var (title, body) = GenerateProfileStatusDialogText(signedIn);
                var action = TextManager.Msg(signedIn ? "PROFILESTATUS_OK" : "PROFILESTATUS_SignIn");
                box.SetCloseHandler(null);
                // When signed in, the first button merely confirms and needs no handler.
                box.SetActionHandler(signedIn ? null : _ => RequestSocialAccountSignIn());
                box.SetAction2Handler(_ => RequestSocialAccountSignOut());
                // The sign-out handler is set in both cases, but the second button gets a text
                // just when signing out is possible.
                if (signedIn && Tunables.AllowGoogleSignOut)
                    box.InvokeDialog(title, body, action, TextManager.Msg("PROFILESTATUS_SignOut"), cards: null);
                else
                    box.InvokeDialog(title, body, action);
            }

            /// <summary>
            /// The order of the cases matters: those with a signedIn condition come before the same
            /// values without it. A linked profile gives LinkedToAuthAcct when signed in, and falls
            /// through to LinkedButNoAuthAcct when signed out.
            /// </summary>
            static (string Title, string Body) GenerateProfileStatusDialogText(bool signedIn)
            {
                var (state, explanation) = Profile.GetProfilePermutationEnum() switch
                {
                    AuthAccountJustLinkedToThisProf or AuthAccountLinkedToThisProf when signedIn =>
                        ("Secured", "LinkedToAuthAcct"),
                    AuthAccountJustLinkedToThisProf or AuthAccountLinkedToThisProf or NoAuthAccountProfLinked =>
                        ("Secured", "LinkedButNoAuthAcct"),
                    AuthAccountNotLinkedProfLinked or AuthAccountLinkedProfLinkedToOther =>
                        ("Secured", "LinkedToOtherAuthAcct"),
                    AuthAccountLinkedProfNotLinked when signedIn => ("Unsecured", "CannotLinkToAuthAcct"),
                    AuthAccountLinkedProfNotLinked or NoAuthAccountProfNotLinked => ("Unsecured", "NotLinked"),
                    _ => ("Unknown", "Unknown"),
                };
                return (
                    Text("DialogTitle_Android"),
                    $"{Line("Platform_Android", signedIn ? "Connected" : "Disconnected")} \n\n " +
                    $"{Line("PlayerProfile", state)}\n\n{Text($"{explanation}_Android")}");

                static string Line(string label, string state) =>
                    MenuMode_Helpers.FormatLabelled(Text(label), Text(state));

                static string Text(string key) => TextManager.Msg($"PROFILESTATUS_{key}");
            }

            void OnHeroLevelUp(object? source, EventArgs? args) => PopulateLevelAndXP();

            /// <summary>
            /// Takes the snapshot, on Populate and after each OnLevelUp. The block is set every
            /// time, so that a further level-up waits for its own bar, too.
            /// </summary>
            void PopulateLevelAndXP()
            {
                ModalTopStripDialog.BlockLevelUps(true);
                // Writes straight into the shown values. The targets are then made equal to them,
                // which stops any movement still under way.
                MenuMode_Helpers.GetHeroXPProgress(
                    out animCurrentLevel, out animCurrentProgress, out animRequiredForNext, out var colour);
                (animTargetLevel, animTargetProgress) = (animCurrentLevel, animCurrentProgress);
                uiSystemTextName.Text = Profile.GetName();
                uiTextBlockLevel.Text = MenuMode_Helpers.FormatNumber(animCurrentLevel);
                uiImageXP.VertexColour = colour;
                ShowProgress();
            }

            void PopulateCartel()
            {
                // Hidden until the answer is in, so the panel isn't seen with missing or old
                // contents. It stays hidden without a valid cartel, or if no data came back.
                uiElementCartel.SetShown(false);
                if (Profile.GetProfile().CartelUID is not { Valid: true } cartelID)
                    return;

                MenuMode_Helpers.AskServer(done => Profile.RequestCartelData(cartelID, done), () =>
                {
                    if (Profile.CartelData is not { } cartel)
                        return;

                    root.Need<UISystemText>("SystemText: Cartel Name").Text =
                        MenuMode_Helpers.GetNonNullText(cartel.Name);
                    root.Need<UIImage>("Image: Cartel Icon").AtlasSprite =
                        MenuMode_Helpers.GetCartelIconFromIndex(cartel.Icon);
                    // Comes last, once the name and icon are in place.
                    uiElementCartel.SetShown(true);
                });
            }

            void MoveBar()
            {
                if (animCurrentProgress < animTargetProgress)
                {
                    // Truncating to long would turn small steps into 0 and stop the bar, hence the
                    // minimum of 1. A speed of 30 and a frame of 0.02 s give 0.6, raised to 1; a
                    // speed of 5000 gives 100. A short way thus takes less than a second.
                    var step = (long)MathF.Max(1, animDeltaProgress * Clock.Delta);
                    // Capped at the target, which the test for equality below relies on.
                    animCurrentProgress = Math.Min(animCurrentProgress + step, animTargetProgress);
                    ShowProgress();
                }

                // Runs in each frame until OnHeroLevelUp has made the levels equal again.
                if (animCurrentProgress == animTargetProgress && animCurrentLevel < animTargetLevel)
                    ModalTopStripDialog.BlockLevelUps(false);
            }

            void ShowProgress()
            {
                // The top level shows a full bar and avoids a division by zero. The cast keeps the
                // fraction: 70 of 100 is 0.7, where whole numbers would give 0.
                uiImageXP.FillAmount = animRequiredForNext == 0 ? 1 : (float)animCurrentProgress / animRequiredForNext;
                var progress = MenuMode_Helpers.FormatNumber(animCurrentProgress);
                uiTextBlockXP.Text = animRequiredForNext == 0
                    ? progress // the top level
                    : TextManager.Msg(
                        "OPTIONS_Profile_Basic_XPBarText",
                        ("<VALUE>", progress), ("<LIMIT>", MenuMode_Helpers.FormatNumber(animRequiredForNext)));
            }

            /// <summary>The second click ends what the first began.</summary>
            void OnClickRename()
            {
                // Closing is all that happens here. The entry stays in nameEntry, where the next
                // Update finds it closed and hands it to Rename.
                if (nameEntry is { Visible: true })
                    nameEntry.Close();
                else
                    nameEntry = TextEntry.Open(
                        Profile.GetName(),
                        new(TextManager.Msg("OPTIONS_Profile_Basic_NameHint"), Tunables.PlayerMaxNameLength,
                            () => OSKHelper.FieldOf(uiSystemTextName)));
            }

            /// <summary>Only Escape keeps the old name, and not a click elsewhere.</summary>
            void Rename(TextEntry entry)
            {
                // Cleared first, or Update would send the same name again in the next frame.
                nameEntry = null;
                // No request goes out for a cancelled entry, an invisible name or the name the
                // captain already has.
                if (!entry.Cancelled && entry.Text.Trim() is { IsInvisible: false } name
                    && name != Profile.GetName())
                {
                    // The label changes after the answer and shows the name the profile then
                    // holds, not the typed one. The label may be gone by that time, hence Alive.
                    MenuMode_Helpers.AskServer(
                        done => Profile.RequestProfileRename(name, done),
                        () => uiSystemTextName.Alive?.Text = Profile.GetName());
                }
            }
        }
    }
}
