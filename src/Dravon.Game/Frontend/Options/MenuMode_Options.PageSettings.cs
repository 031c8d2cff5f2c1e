/*
 * Binds the switches, language arrows and dialog buttons once in Bind, then refills the page from
 * the game's settings on each OnBegin. A switch click flips a property of MissionManager, saves
 * and redraws through PopulateDynamic. The language works differently: the arrows move
 * languageIndex, and nothing is stored until the player agrees in the dialog of AskAboutLanguage,
 * which then restarts the game. OnBegin has to fill languageList before PickLanguage runs, because
 * PickLanguage divides by its length. The close click of the whole screen comes through here, so a
 * pending language can hold it up.
 */
namespace Dravon;

public sealed partial class MenuMode_Options
{
    /// <summary>
    /// Switches, which hold at once, and the language, which holds once the player presses it or leaves, and agrees.
    /// </summary>
    public sealed class PageSettings : PageBase
    {
        const int NotificationAskID = 1;

        static readonly Colour ColorLanguageBorderDefault = Colour.FromBytes(191, 177, 153);
        static readonly Colour ColorLanguageBorderChanged = Colour.FromBytes(135, 224, 106);

        XUIButton buttonMusic = new(), buttonSFX = new(), buttonLeftHanded = new(), buttonHints = new();
        XUIButton buttonChatMutes = new(), buttonLanguagePrev = new(), buttonLanguageNext = new();
        UIBorder uiBorderLanguage = null!;
        UISystemText uiSystemTextLanguage = null!;
        string[] languageList = [];
        /// <summary>
        /// Both index languageList. They differ exactly while a picked language waits for the
        /// player's consent.
        /// </summary>
        int languageIndexDefault, languageIndex;

        static MissionManager Settings => MissionManager.Instance;

        public override void Bind(UIElement root)
        {
            base.Bind(root);
            buttonMusic = BindSwitch("Button: Music", () => Settings.GameMusicOn = !Settings.GameMusicOn);
            buttonSFX = BindSwitch("Button: SFX", () => Settings.GameSfxOn = !Settings.GameSfxOn);
            buttonLeftHanded = BindSwitch("Button: LeftHanded", () => Settings.LeftHandOn = !Settings.LeftHandOn);
            buttonHints = BindSwitch("Button: Hints", () => Settings.Hints = !Settings.Hints);
            buttonChatMutes = BindButton("Button: ChatMutes", OnClickChatMutes);
            BindButton("Button: Notifications", OnClickNotifications);
            buttonLanguagePrev = BindButton("Button: Previous Language", () => PickLanguage(languageIndex - 1));
            buttonLanguageNext = BindButton("Button: Next Language", () => PickLanguage(languageIndex + 1));
            BindButton("Button: Language", OnClickLanguage);
            uiBorderLanguage = root.Host.Need<UIBorder>("Border: Language");
            uiSystemTextLanguage = root.Host.Need<UISystemText>("SystemText: Language");
        }

        public override void OnBegin()
        {
            // A name without an entry in LanguageDic gives null and drops out, like an unsupported
            // one. If none is left, the current language stands in, so the list has at least one
            // entry and the remainder in PickLanguage can't divide by zero.
            languageList =
            [
                .. Tunables.LanguageSortedAvailableList
                    .Where(name => LanguageManager.LanguageDic.GetValueOrDefault(name) is { IsSupported: true })
                    .DefaultIfEmpty(LanguageManager.GameLanguage),
            ];
            // With one language both arrows would wrap back to it.
            buttonLanguagePrev.EnableButton(languageList.Length > 1);
            buttonLanguageNext.EnableButton(languageList.Length > 1);
            // IndexOf gives -1 when the current language isn't in the list. The first entry then
            // counts as the unchanged choice.
            languageIndexDefault = Math.Max(Array.IndexOf(languageList, LanguageManager.GameLanguage), 0);
            // The page outlives a visit, so this also drops a pick that was left without consent
            // last time.
            PickLanguage(languageIndexDefault);
            PopulateDynamic();
        }

        /// <summary>Leaves the screen, unless there is a language to ask about first.</summary>
        public void OnClickClose()
        {
            // An unchanged language leaves at once. Otherwise the dialog decides: refusing runs
            // LeaveScreen. If no dialog could be had, the screen still closes and the pick is
            // lost.
            if (languageIndex == languageIndexDefault || !AskAboutLanguage(LeaveScreen))
                LeaveScreen();
        }

        /// <summary>The new language's name lights up green, so it can be pressed, too.</summary>
        void OnClickLanguage()
        {
            // Refusing here puts the old language back and stays on the page, while refusing on
            // the way out leaves the screen.
            if (languageIndex != languageIndexDefault)
                AskAboutLanguage(() => PickLanguage(languageIndexDefault));
        }

        /// <summary>Restarts the game in the picked language if the player agrees. False without a dialog.</summary>
        bool AskAboutLanguage(Action onKeep)
        {
            if (ModalGenericDialog.FetchDialog().Alive is not { } box)
                return false;

            // The index is read when the player agrees, not when the dialog opens. The language is
            // stored before the restart, so that the new start can find it.
            box.SetActionHandler(_ =>
            {
                LanguageManager.SetLanguageAndStore(languageList[languageIndex], forceUKToUS: true);
                MenuController.ForceRestart();
            });
            box.SetAction2Handler(_ => onKeep());
            // Neither the restart nor onKeep is tied to a plain close, so the pick stays as it
            // was.
            box.SetCloseHandler(null);
            box.InvokeDialog(
                TextManager.Msg("LANGUAGE_Change_Prompt"), TextManager.Msg("LANGUAGE_Change_Desc"),
                TextManager.Msg("LANGUAGE_Change_ButtonText"), TextManager.Msg("LANGUAGE_Change_ButtonText2"),
                cards: null);
            return true;
        }

        static void LeaveScreen() => MenuController.TransitionToPreviousMode();

        /// <summary>
        /// The flip comes first, since the steps after it read the new values. All switches share
        /// this path, so flipping Hints also applies the audio state again, with unchanged values.
        /// </summary>
        XUIButton BindSwitch(string name, Action flip) => BindButton(name, () =>
        {
            flip();
            Prefs.Save();
            Settings.UpdateAudioState(Settings.GameMusicOn, Settings.GameSfxOn);
            PopulateDynamic();
        });

        /// <summary>
        /// Draws from the settings themselves and not from the click. The two dialogs opened below
        /// take it as their callback, so the ChatMutes button can follow a change in GetHasMutes.
        /// </summary>
        void PopulateDynamic()
        {
            buttonMusic.ShowSwitch(Settings.GameMusicOn);
            buttonSFX.ShowSwitch(Settings.GameSfxOn);
            buttonLeftHanded.ShowSwitch(Settings.LeftHandOn);
            buttonHints.ShowSwitch(Settings.Hints);
            buttonChatMutes.EnableButton(ChatGlobalMessagePool.Instance.GetHasMutes());
        }

        void PickLanguage(int index)
        {
            // Wraps at both ends. With three languages, -1 becomes (-1 + 3) % 3 = 2, and 3 becomes
            // 6 % 3 = 0. Adding the length once is enough, because callers step at most one past
            // either end.
            languageIndex = (index + languageList.Length) % languageList.Length;
            uiSystemTextLanguage.Text = TextManager.Msg($"LANGUAGE_{languageList[languageIndex]}");
            uiBorderLanguage.VertexColour =
                languageIndex == languageIndexDefault ? ColorLanguageBorderDefault : ColorLanguageBorderChanged;
        }

        void OnClickChatMutes() => ModalChatMutesDialog.FetchDialog().Alive?.InvokeDialog(PopulateDynamic);

        /// <summary>
        /// Takes one of three ways: ask for the permission the game lacks, open the options when
        /// the user's permission is there too, or warn first when just that one is missing.
        /// </summary>
        void OnClickNotifications()
        {
            var manager = QORNotificationManager.Instance;
            if (!manager.HasGameGivenNotificationPermission())
            {
                manager.ShowAskPermissionNativeDialog(NotificationAskID, (error, button) =>
                {
                    // After an error or any other answer the click ends here, without the options.
                    if (!error && button == QORNotificationManagerExtensionMethods.Accepted)
                        InvokeNotifOptionsDialog();
                });
            }
            else if (manager.HasUserPermission())
            {
                InvokeNotifOptionsDialog();
            }
            else
            {
                // The callback ignores which button was pressed: the warning informs, and the
                // options follow it.
                NativeDialog.MessageBox1(
                    "WarnNotifPerm", TextManager.Msg("NOTIFDIALOG_WarnPerm_Title"),
                    TextManager.Msg("NOTIFDIALOG_WarnPerm_Body_Android"), NativeDialog.IconType.Alert,
                    TextManager.Msg("NOTIFDIALOG_WarnPerm_Btn"), _ => InvokeNotifOptionsDialog());
            }
        }

        void InvokeNotifOptionsDialog() => ModalNotifOptionsDialog.FetchDialog().Alive?.InvokeDialog(PopulateDynamic);
    }
}
