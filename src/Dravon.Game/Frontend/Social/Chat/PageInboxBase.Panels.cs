/*
 * Builds the rows of an inbox page and sends the player's answers to the server. A row copies a
 * template into the page's stack panel, binds its controls and writes its texts in the
 * constructor, then lives until CleanUp destroys the copy. The page calls Update on its rows to
 * keep times, claim state and cards current. An answered invitation, denial or card leaves through
 * Remove, which asks the page to drop the row with the same InternalID; a text letter stays in the
 * list after it has been read.
 */
namespace Dravon;

public static partial class ChatHelpers
{
    public abstract partial class PageInboxBase
    {
        /// <summary>The row of one letter.</summary>
        abstract class MessagePanelBase
        {
            /// <summary>The strings before it are title, body and two that depend on the kind.</summary>
            const int FirstParameter = 4;

            /// <summary>
            /// Update asks these two before it formats a time, so a label is written only when
            /// Changes returns true.
            /// </summary>
            readonly ShownAge shownAge = new();
            readonly ShownTime shownLife = new();
            readonly UISystemText uiSystemTextTitle;
            /// <summary>
            /// Both stay null in rows that never call BindTimes, such as the denial and the plain
            /// text, and Update then returns at once.
            /// </summary>
            UITextBlock? uiTextBlockTimeReceived, uiTextBlockTimeExpires;

            protected MessagePanelBase(PageInboxBase parentObject, MetaMessage message, SceneObject? template)
            {
                (ParentObject, Message) = (parentObject, message);
                GoPanel = template!.Copy(parentObject.UiStackPanel.Host);
                uiSystemTextTitle = GoPanel.Need<UISystemText>("SystemText: Title");
                UiSystemTextInfo = GoPanel.Need<UISystemText>("SystemText: Info");
            }

            public MetaMessage Message { get; }

            protected PageInboxBase ParentObject { get; }

            protected SceneObject GoPanel { get; }

            protected UISystemText UiSystemTextInfo { get; }

            /// <summary>
            /// The requests take a list, so the row's one ID is wrapped; a letter without an ID is
            /// sent as MetaID.None.
            /// </summary>
            protected MetaID[] IDs => [Message.InternalID ?? MetaID.None];

            /// <summary>
            /// Destroys only the copied object. The page's list still holds the row, so the caller
            /// has to take it out there as well.
            /// </summary>
            public virtual void CleanUp() => ParentObject.UiStackPanel.DestroyChild(GoPanel.Get<UIElement>());

            public virtual void Update()
            {
                if (uiTextBlockTimeReceived == null || uiTextBlockTimeExpires == null)
                    return;

                // A letter without a time stamp fails the first pattern, so neither the age nor
                // shownAge is touched.
                if (Message.TimeStamp is { } sent && ShownAge.Of(sent.Time) is var age && shownAge.Changes(age))
                    uiTextBlockTimeReceived.Text = Filled("INBOX_ReceivedTime", MenuMode_Helpers.FormatTimeAgo(age));
                // Without an expiry date the text that BindTimes wrote stays as it is.
                if (Message.ExpireDate is { } end && TimeUntil(end) is var left && shownLife.Changes(left))
                    uiTextBlockTimeExpires.Text = Filled("INBOX_ExpiresTime", MenuMode_Helpers.FormatTimeShort(left));

                static string Filled(string key, string time) => TextManager.Msg(key, ("<VALUE>", time));
            }

            /// <summary>
            /// SpanToServer turns negative once the moment has passed, and the clamp makes that
            /// zero: 5 seconds ahead gives 5 seconds, 5 seconds past gives 0.
            /// </summary>
            protected static TimeSpan TimeUntil(ServerTime moment) =>
                TimeSpan.FromTicks(Math.Max(moment.SpanToServer().Ticks, 0));

            /// <summary>
            /// Called before the request is sent, so the stored value is overwritten even if the
            /// server then refuses the answer.
            /// </summary>
            protected static void ForgetJoinRequest() =>
                PlayerPrefsHelper.WriteString(ChatInboxManager.PreferenceKeyLastJoinRequest, "");

            /// <summary>
            /// Has to run in the constructor of a row that shows times. It writes the "never" text
            /// first; the first Update replaces it if the letter has an expiry date.
            /// </summary>
            protected void BindTimes()
            {
                uiTextBlockTimeReceived = GoPanel.Need<UITextBlock>("TextBlock: Time Received");
                uiTextBlockTimeReceived.SetShown(Message.TimeStamp != null);
                uiTextBlockTimeExpires = GoPanel.Need<UITextBlock>("TextBlock: Time Expires");
                uiTextBlockTimeExpires.Text = TextManager.Msg("INBOX_ExpiresTimeNever");
            }

            protected XUIButton BindAction(string name, string key, Action onClick)
            {
                var button = BindButton(GoPanel, name, _ => onClick());
                button.SetText(TextManager.MsgOrText(key));
                return button;
            }

            /// <summary>The title and the body that the letter itself names.</summary>
            protected void ShowOwnTexts()
            {
                // String 1 is the body and string 0 the title. The body is black unless its own
                // markup yields a text colour.
                var body = FormatBodyText(Message.TextOrEmpty(1));
                uiSystemTextTitle.Text = TextManager.MsgOrText(Message.TextOrEmpty(0));
                (UiSystemTextInfo.Text, UiSystemTextInfo.FontColour) = (body.Text, body.TextColour ?? Colour.Black);
            }

            /// <summary>
            /// The prefix picks both texts: "INBOX_CartelInvite" leads to
            /// "INBOX_CartelInvite_Title" and "INBOX_CartelInvite_Desc". String 0 of these letters
            /// is the cartel's name.
            /// </summary>
            protected void ShowCartelTexts(string keys)
            {
                uiSystemTextTitle.Text = TextManager.Msg($"{keys}_Title", ("<CARTELNAME>", Message.TextOrEmpty(0)));
                UiSystemTextInfo.Text = TextManager.Msg($"{keys}_Desc", ("<CARTELNAME>", Message.TextOrEmpty(0)));
            }

            /// <summary>
            /// The text is looked up before the line breaks and tokens are replaced, so a
            /// translation may contain both. The tokens' parameters start at string 4, after the
            /// four fixed ones.
            /// </summary>
            protected ChatMessageTokeniser.Expansion FormatBodyText(string rawText)
            {
                var text = TextManager.MsgOrText(rawText).Replace("<cr>", "\n").Replace("<CR>", "\n");
                return ChatMessageTokeniser.ExpandTokens(text, FirstParameter, Message.Strs);
            }

            protected void Remove() => ParentObject.RemoveMessage(Message.InternalID);
        }

        /// <summary>
        /// Also serves as the base for the accepted join request, which differs only in its text
        /// keys and in what OnAnswering does.
        /// </summary>
        class MessagePanelCartelInvite : MessagePanelBase
        {
            /// <param name="keys">What the keys of its texts begin with.</param>
            public MessagePanelCartelInvite(PageInboxBase parentObject, MetaMessage message, string keys)
                : base(parentObject, message, Templates.PrefabInboxTwoButtonTextPanel)
            {
                BindTimes();
                ShowCartelTexts(keys);
                BindAction("Button: Action1", $"{keys}_ButtonText_Accept", OnClickAccept);
                BindAction("Button: Action2", $"{keys}_ButtonText_Dismiss", OnClickDismiss);
            }

            /// <summary>The player's answer is about to be sent.</summary>
            protected virtual void OnAnswering()
            {
            }

            void OnClickAccept()
            {
                // A player who is already in a cartel gets a notice instead. Nothing is sent and
                // the row stays, so the invitation can be accepted later.
                if (CartelHelpers.GetIsPlayerCartelValid())
                {
                    MenuMode_Helpers.ShowNotice(
                        "INBOX_CartelInvite_MustLeaveCartel_Title", "INBOX_CartelInvite_MustLeaveCartel_Prompt",
                        "INBOX_CartelInvite_MustLeaveCartel_ButtonText");
                    return;
                }

                Audio.Post("Hud/JoinCartel");
                OnAnswering();
                CartelHelpers.Ask(done => Profile.RequestActionPost(IDs, done), OnJoined);
            }

            void OnJoined()
            {
                // The row goes first; the switch to the cartel tab is handed over as a callback
                // and waits for OnCartelChanged to run it.
                Remove();
                CartelHelpers.OnCartelChanged(() => ParentObject.ParentObject.ShowTab(ChatWindow.ActiveTab.Cartel));
            }

            /// <summary>
            /// Declining needs no cartel check, and it uses the dismiss request where accepting
            /// uses the action request.
            /// </summary>
            void OnClickDismiss()
            {
                OnAnswering();
                MenuMode_Helpers.AskServer(done => Profile.RequestDismissPost(IDs, done), Remove);
            }
        }

        sealed class MessagePanelCartelJoinAccept(PageInboxBase parentObject, MetaMessage message)
            : MessagePanelCartelInvite(parentObject, message, "INBOX_CartelJoinAccepted")
        {
            protected override void OnAnswering() => ForgetJoinRequest();
        }

        sealed class MessagePanelCartelJoinDeny : MessagePanelBase
        {
            /// <summary>
            /// Leaves out BindTimes, so this row has no running times and its Update does nothing.
            /// </summary>
            public MessagePanelCartelJoinDeny(PageInboxBase parentObject, MetaMessage message)
                : base(parentObject, message, Templates.PrefabInboxTextPanel)
            {
                ShowCartelTexts("INBOX_CartelJoinDenied");
                BindAction("Button: Action", "INBOX_CartelJoinDenied_ButtonText", OnClickAction);
            }

            void OnClickAction()
            {
                ForgetJoinRequest();
                MenuMode_Helpers.AskServer(done => Profile.RequestActionPost(IDs, done), Remove);
            }
        }

        sealed class MessagePanelNewText : MessagePanelBase
        {
            readonly XUIButton buttonAction;

            public MessagePanelNewText(PageInboxBase parentObject, MetaMessage message)
                : base(parentObject, message, Templates.PrefabInboxTextPanel)
            {
                ShowOwnTexts();
                buttonAction = BindAction("Button: Action", message.TextOrEmpty(2), OnClickAction);
                // String 3 is the link. With a link the button works at any time; without one it
                // only marks the letter as read, so it starts disabled if the letter is already
                // open.
                buttonAction.EnableButton(Link.Length > 0 || !message.IsOpened);
            }

            string Link => Message.TextOrEmpty(3);

            void OnClickAction()
            {
                // Sent without a callback: the link opens, or the button is disabled, without
                // waiting for an answer.
                Profile.RequestReadPost(IDs);
                if (Link.Length > 0)
                    MenuMode_Helpers.ViewWebPage(Link);
                else
                    buttonAction.DisableButton();
            }
        }

        sealed class MessagePanelNewCard : MessagePanelBase
        {
            readonly XUIMiniSquadCard card = new();
            readonly ShownTime shownWait = new();
            readonly XUIButton buttonAction;

            public MessagePanelNewCard(PageInboxBase parentObject, MetaMessage message)
                : base(parentObject, message, Templates.PrefabInboxCardPanel)
            {
                BindTimes();
                ShowOwnTexts();
                card.Bind(GoPanel.Need("UI Small Squad Card"));
                ShowCard(card, message.TextOrEmpty(2));
                buttonAction = BindAction("Button: Action", "INBOX_ButtonMsg_Collect", OnClickAction);
            }

            public override void Update()
            {
                base.Update();
                card.Update();
                // Without a claim date the body and the button stay as the constructor left them.
                if (Message.ClaimDate is not { } claim)
                    return;

                // At exactly zero the wait is over but ready is still false; it takes a negative
                // span to make the card claimable.
                var (ready, wait) = (claim.SpanToServer() < TimeSpan.Zero, TimeUntil(claim));
                // Both halves are needed. When the claim time passes, the shown wait may stay at 0
                // while ready turns true; the button's old state then still forces the new text
                // and the enabling.
                if (!shownWait.Changes(wait) && ready == buttonAction.IsEnabled())
                    return;

                // Starts from the key again, because the text on screen has its value already
                // filled in. The "_ZeroTime" variant is used only if such a message exists.
                var body = Message.TextOrEmpty(1);
                if (ready && TextManager.GetHasMessage($"{body}_ZeroTime"))
                    body += "_ZeroTime";
                UiSystemTextInfo.Text =
                    FormatBodyText(body).Text.Replace("<VALUE>", MenuMode_Helpers.FormatTimeShort(wait));
                buttonAction.EnableButton(ready);
            }

            public override void CleanUp()
            {
                // The card is bound to an object inside the row, so it is released before the base
                // destroys that row.
                card.CleanUp();
                base.CleanUp();
            }

            void OnClickAction()
            {
                // Snapshot and helper come before the request, since GatherRewards runs only after
                // the answer, when the profile may already hold the new cards.
                Profile.SnapshotCards();
                var helper = new RewardCardHelper();
                MenuMode_Helpers.AskServer(
                    done => Profile.RequestActionPost(IDs, done), () => Reveal(helper.GatherRewards(null)));
            }

            /// <summary>
            /// The row is not removed here: Remove goes to the dialog as its callback. The page's
            /// group decides which dialog opens, and a letter without string 3 passes null as its
            /// brag text.
            /// </summary>
            void Reveal(List<MetaCard> cards)
            {
                cards.ForEach(gift => MenuMode_Helpers.RecordAnalyticsForCardReward(gift.FID, "inbox_systemgift", ""));
                var bragText = Message.Strs?.ElementAtOrDefault(3)?.Text;
                if (ParentObject.Group == MetaMessage.InBoxGroup.Rewards)
                    ModalCardRewardDialog.InvokeAsync_InboxReward(cards, Remove, bragText);
                else
                    ModalCardRewardDialog.InvokeAsync_InboxGift(cards, Remove, bragText);
            }
        }
    }
}
