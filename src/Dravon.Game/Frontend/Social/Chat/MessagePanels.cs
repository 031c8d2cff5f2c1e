/*
 * Fills three kinds of chat row: ordinary lines with an optional card or mission button, requests
 * to join the cartel, and requests for troops. Each names its template, finds its controls in Bind
 * after the base has found the shared ones, and fills them in Populate. Join answers and donations
 * finish in callbacks, which may run long after the click. Two static helpers at the end find the
 * player's stage in a mission and fill a card tile.
 */
namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>An ordinary line. Its tokens may add a card, or a button that leads to a mission.</summary>
    public sealed class MessagePanelText(PageChatBase parentObject, MetaChatMessage message)
        : MessagePanelBase(parentObject, message)
    {
        /// <summary>
        /// The keys serve as states too: MissionState returns one, Offer shows its text, and only
        /// PlayNow enables the button.
        /// </summary>
        const string PlayNow = "CARTELMESSAGE_RequestHelp_Mission_ButtonPlayNow";
        const string Finished = "CARTELMESSAGE_RequestHelp_Mission_ButtonFinished";
        const string Undiscovered = "CARTELMESSAGE_RequestHelp_Mission_ButtonUndiscovered";

        /// <summary>
        /// Expanded once at construction; Template, Bind and Populate all rely on this same result,
        /// so they agree on the kind of row.
        /// </summary>
        readonly ChatMessageTokeniser.Expansion content =
            ChatMessageTokeniser.ExpandTokens(TextManager.MsgOrText(message.TextOrEmpty(0)), 1, message.Strs);

        XUIButton? buttonAction;
        XUIMiniSquadCard? uiCard;

        /// <summary>
        /// Mission first, then card, then plain. An own line whose text is a "CARTELMESSAGE_" key
        /// takes the common look, not that of something the player typed.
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

        public override void CleanUp()
        {
            uiCard?.CleanUp();
            base.CleanUp();
        }

        protected override void Bind()
        {
            base.Bind();
            // Follows the order of Template: a line with both a mission and a card gets the
            // mission template, so no card is bound.
            if (LeadsToMission)
            {
                buttonAction = BindButton(GoPanel, "Button: Action", OnPlayMission);
                // The state is offered here and not in Populate, so a refill of the row leaves the
                // button as it is.
                Offer(MissionState());
            }
            else if (content.CardFID.Length > 0)
            {
                uiCard = new XUIMiniSquadCard();
                uiCard.Bind(GoPanel.Need("Grid: Card 1").Need("UI Small Squad Card"));
            }
        }

        protected override void Populate()
        {
            base.Populate();
            ShowCropped(content.Text);
            // Has to follow base.Populate, which puts the usual colours back; null leaves those in
            // place.
            SetTextColours(content.TextColour);
            UiBorderBackground.VertexColour = content.PanelColour ?? AuthorBackground;
            if (uiCard != null)
                ShowCard(uiCard, content.CardFID);
        }

        /// <returns>The key of what the button says.</returns>
        string MissionState() => StageOf(content.MissionUID) is not { } stage ? Finished
            : !ParentObject.ParentObject.GetIsIslandUnlocked(stage.IslandIndex) ? Undiscovered
            : MissionManager.Instance.IsMissionVisible(content.MissionUID) ? PlayNow
            : Finished;

        void Offer(string state)
        {
            // Only mission rows have this button, so callers must have checked LeadsToMission or
            // come from its click.
            buttonAction!.SetText(TextManager.Msg(state));
            buttonAction.EnableButton(state == PlayNow);
        }

        void OnPlayMission(UIControl control)
        {
            // Asked again at the click, as the mission may have gone since the row was bound.
            if (MissionState() == PlayNow)
                ChatWindow.ShowOnMap(content.MissionUID);
            else
                Offer(Finished);
        }
    }

    /// <summary>Somebody asks to join the cartel.</summary>
    public sealed class MessagePanelJoinRequest(PageChatBase parentObject, MetaChatMessage message)
        : MessagePanelBase(parentObject, message)
    {
        protected override SceneObject? Template => Templates.PrefabChatJoinRequestItem;

        protected override void Bind()
        {
            base.Bind();
            BindButton(GoPanel, "Button: Accept", _ => Answer(accept: true));
            BindButton(GoPanel, "Button: Reject", _ => Answer(accept: false));
        }

        /// <summary>
        /// Both buttons end here. The row is removed only in the second callback, so it stays while
        /// the server is being asked.
        /// </summary>
        void Answer(bool accept) => CartelHelpers.Ask(
            done => Profile.RequestActionJoinCartelRequest(MetaID, accept, done),
            () =>
            {
                ParentObject.RemoveMessage(MetaID);
                ChatCartelManager.Instance.RequestUpdate();
            });
    }

    /// <summary>A member asks for troops.</summary>
    public sealed class MessagePanelDonateTroops(
        PageChatBase parentObject, MetaChatMessage message, TroopRequestLine request)
        : MessagePanelBase(parentObject, message)
    {
        readonly XUIProgressBar progressBar = new();
        XUIButton buttonAction = null!;
        /// <summary>
        /// True between Bind and CleanUp. The dialog's callback checks it, since the row may have
        /// gone in the meantime.
        /// </summary>
        bool shown;

        protected override SceneObject? Template => Templates.PrefabChatMessageTroopItem;

        static bool HasBootCamp => Profile.BuildingCards.Any(card => card.FID.HasPrefix("buildingBootCamp_"));

        /// <summary>How many troops the player has given to this request.</summary>
        int Donated => HasBootCamp
            && Profile.FindCard("miscTroopDonate") is { Collection: { } requests, CollectedRanks: { } counts }
                ? counts.ElementAtOrDefault(requests.IndexOf(MetaID.ToString()))
                : 0;

        public override void Modify(MetaChatMessage chatMessage)
        {
            // Unreadable numbers leave the row showing its last good request.
            if (TroopRequestLine.Read(chatMessage) is not { } changed)
                return;

            // Set before base.Modify, because that calls Populate, which draws from the request.
            request = changed;
            base.Modify(chatMessage);
        }

        public override void CleanUp()
        {
            shown = false;
            base.CleanUp();
        }

        protected override void Bind()
        {
            base.Bind();
            shown = true;
            progressBar.Bind(GoPanel.Need<UIElement>("Progress Bar"));
            buttonAction = BindButton(GoPanel, "Button: Action", OnClickAction);
            buttonAction.SetManagedText("CARTELMESSAGE_TroopRequest_ButtonText_Donate");
        }

        protected override void Populate()
        {
            base.Populate();
            var own = IsPlayer(ChatMessage.AuthorID);
            UiBorderBackground.VertexColour = AuthorBackground;
            UiSystemTextMessage.Text = own ? request.Text : TextManager.MsgOrText(request.Text);
            progressBar.SetRange(0, request.SlotsTotal);
            // Counts filled slots, not open ones: 8 in total with 3 remaining sets the bar to 5.
            progressBar.SetValue(request.SlotsTotal - request.SlotsRemaining);
            progressBar.Update();

            // Donated pairs two lists of the donation card: the position of this request's id in
            // Collection gives the count in CollectedRanks. An unknown id gives position -1 and a
            // count of 0, as does having no boot camp.
            var donated = Donated;
            // Either full slots or a player at the limit closes the request. For somebody else's
            // request this swaps the button for the two prompts; the player's own request shows
            // neither.
            var open = request.SlotsRemaining > 0 && donated < Tunables.DonateTroopLimit;
            buttonAction.GetUIButton()!.SetShown(!own && open);

            // Only the first entry of the rewards is read, and its second half is multiplied by
            // the troops given: a reward of 5 for 3 troops shows 15.
            Pairs.TryParse(Tunables.DonateTroopRewards.FirstOrDefault(""), out _, out var reward);
            Prompt("TextBlock: Prompt1", TextManager.Msg("CARTELMESSAGE_TroopRequest_PostPrompt1"));
            Prompt("TextBlock: Prompt2", TextManager.Msg(
                "CARTELMESSAGE_TroopRequest_PostPrompt2", ("<VALUE>", MenuMode_Helpers.FormatNumber(reward * donated))));

            void Prompt(string name, string text)
            {
                var prompt = GoPanel.Need<UITextBlock>(name);
                prompt.Text = text;
                prompt.SetShown(!own && !open);
            }
        }

        void OnClickAction(UIControl control)
        {
            // The button does not depend on the boot camp, so its absence is caught here, before
            // the dialog opens.
            if (!HasBootCamp)
            {
                MenuMode_Helpers.ShowNotice(
                    "TROOPS_Donate_NoBootCamp_Title", "TROOPS_Donate_NoBootCamp_Prompt",
                    "TROOPS_Donate_NoBootCamp_ButtonText");
                return;
            }

            ModalTroopDonateDialog.InvokeAsync(MetaID, Donated, Tunables.DonateTroopLimit, request.SlotsRemaining, left =>
            {
                // The lower number wins, since the request may have been modified behind the
                // dialog: if 4 come back but the row already says 2, it stays at 2. The request is
                // updated even when the row is gone; only the controls need it to be shown.
                request = request with { SlotsRemaining = Math.Min(left, request.SlotsRemaining) };
                if (shown)
                    Populate();
            });
        }
    }

    /// <returns>Where the player stands in the mission; null if it is unknown, or over for them.</returns>
    static MetaStageData? StageOf(string missionUID)
    {
        // A mission the manager does not know gives null here, and the pattern below carries that
        // through, so MissionState reads it as Finished. So does a stage that is missing or hidden
        // for the player's stat.
        var mission = MissionManager.Instance.FindMission(missionUID);
        var stat = Profile.GetMissionStatOrBlank(missionUID);
        return mission?.GetStage(stat.Stage) is { } stage && !stage.Hidden(stat) ? stage : null;
    }

    /// <summary>Shows the card that a message names; one that the game does not know stays a mystery.</summary>
    static void ShowCard(XUIMiniSquadCard tile, string friendlyID)
    {
        var card = new FriendlyIDData(friendlyID);
        // The empty id is tested first, so the definitions are not searched for it. Either case
        // ends as a mystery tile without a click, since there is no known card to preview.
        if (friendlyID.Length == 0 || CardDefinitionManager.Instance.DummyCardFromFriendlyID(card.CardID) == null)
        {
            tile.PopulateAsMystery();
            tile.DisableClick();
            return;
        }

        // The message names only the card, so prestige and star are set to 0 and not taken from
        // anybody's collection.
        tile.Populate(card, prestigeLevel: 0, generalStar: 0);
        tile.EnabledPreviewOnClick();
        tile.EnabledPreviewOnPressureTouch();
    }
}
