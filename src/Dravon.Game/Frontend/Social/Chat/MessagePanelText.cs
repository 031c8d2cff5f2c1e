/*
 * Shows an ordinary line, with a mission button or a card if its tokens ask for one. The tokens
 * are expanded at construction, and the result decides the template, the controls that Bind looks
 * for and what Populate shows. MissionState is worked out afresh at each filling and click,
 * because islands, missions and boss fights change while the row is up.
 */
namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>An ordinary line. Its tokens may add a card, or a button that leads to a mission.</summary>
    public sealed class MessagePanelText(PageChatBase parentObject, MetaChatMessage message)
        : MessagePanelBase(parentObject, message)
    {
        /// <summary>
        /// These keys double as states: MissionState returns one, and Offer both shows its text and
        /// compares it to decide whether the button works.
        /// </summary>
        const string PlayNow = "CARTELMESSAGE_RequestHelp_Mission_ButtonPlayNow";
        const string Finished = "CARTELMESSAGE_RequestHelp_Mission_ButtonFinished";
        const string NextTime = "CARTELMESSAGE_RequestHelp_Mission_ButtonNextTime";
        const string Undiscovered = "CARTELMESSAGE_RequestHelp_Mission_ButtonUndiscovered";

        /// <summary>
        /// Expanded once from the constructor's message, so the template chosen by it stays valid
        /// for the row's life.
        /// </summary>
        readonly ChatMessageTokeniser.Expansion content =
            ChatMessageTokeniser.ExpandTokens(TextManager.MsgOrText(message.TextOrEmpty(0)), 1, message.Strs);

        XUIButton? buttonAction;
        XUIMiniSquadCard? uiCard;

        /// <summary>
        /// The order matters: a mission wins over a card, and a card over the plain rows. The
        /// player's own line gets the own-message look only if its text is not a "CARTELMESSAGE_"
        /// key.
        /// </summary>
        protected override SceneObject? Template =>
            LeadsToMission ? Templates.PrefabChatMessageButtonItem
            : content.CardFID.Length > 0 ? Templates.PrefabChatCardsItem
            : IsPlayer(ChatMessage.AuthorID) && !ChatMessage.TextOrEmpty(0).HasPrefix("CARTELMESSAGE_")
                ? Templates.PrefabChatOwnMessageItem
                : Templates.PrefabChatMessageItem;

        bool LeadsToMission => content.ButtonText == "PlayMission";

        public override void Update()
        {
            base.Update();
            uiCard?.Update();
        }

        public override void OnIslandsKnown()
        {
            // Only mission rows depend on the unlocked islands, so the others need no refill.
            if (LeadsToMission)
                Populate();
        }

        public override void CleanUp()
        {
            uiCard?.CleanUp();
            base.CleanUp();
        }

        protected override void Bind()
        {
            base.Bind();
            // Tests in the same order as Template, since each control is looked up in the template
            // chosen there.
            if (LeadsToMission)
                buttonAction = BindButton(GoPanel, "Button: Action", OnPlayMission);
            else if (content.CardFID.Length > 0)
            {
                uiCard = new XUIMiniSquadCard();
                uiCard.Bind(GoPanel.Need("Grid: Card 1").Need("UI Small Squad Card"));
            }
        }

        protected override void Populate()
        {
            base.Populate();
            ShowCropped(content.Text + Whereabouts());
            // Must come after base.Populate, which resets the colours; a null colour keeps the
            // usual ones.
            SetTextColours(content.TextColour);
            UiBorderBackground.VertexColour = content.PanelColour ?? AuthorBackground;
            if (buttonAction != null)
                Offer(MissionState());
            if (uiCard != null)
                ShowCard(uiCard, content.CardFID);
        }

        /// <returns>The key of what the button says.</returns>
        string MissionState() => StageOf(content.MissionUID) is not { } stage ? Finished
            : !ParentObject.ParentObject.GetIsIslandUnlocked(stage.IslandIndex) ? Undiscovered
            : MissedBoss() != null ? NextTime
            : MissionManager.Instance.IsMissionVisible(content.MissionUID) ? PlayNow
            : Finished;

        /// <returns>The boss whose fight began before the player joined; else null.</returns>
        MetaMissionData? MissedBoss() =>
            MissionManager.Instance.FindMission(content.MissionUID) is { IsRaidMissionBossHealth: true } boss
            && Profile.CartelMember is { } own && !boss.JoinedInTime(own)
                ? boss
                : null;

        /// <returns>For a mission that lies under the clouds, a line that tells behind which island.</returns>
        string Whereabouts()
        {
            // The text is optional: if the mission has none under this key, nothing is added to
            // the line.
            var place = $"MISSION_{content.MissionUID}_Where";
            return LeadsToMission && MissionState() == Undiscovered && TextManager.GetHasMessage(place)
                ? "\n" + TextManager.Msg(place)
                : "";
        }

        void Offer(string state)
        {
            // The button exists only in mission rows, so Offer may be called only for those.
            buttonAction!.SetText(TextManager.Msg(state));
            buttonAction.EnableButton(state == PlayNow);
            // Only a missed boss fight explains itself on a tap; for other states the handler is
            // cleared, as it may be left from an earlier offer.
            buttonAction.SetDisabledEventHandler(state == NextTime ? TellWhyNot : null);
        }

        void TellWhyNot(UIControl control)
        {
            if (MissedBoss() is { } boss)
                ModalToolTipDialog.ShowTip(control, boss.TellJoinedTooLate());
            else
                Offer(MissionState()); // the next fight has begun since
        }

        void OnPlayMission(UIControl control)
        {
            // Asked again because the mission may have closed since the button was filled; in that
            // case the button is brought up to date and the player stays in the chat.
            if (MissionState() == PlayNow)
                ChatWindow.ShowOnMap(content.MissionUID);
            else
                Offer(MissionState());
        }
    }
}
