/*
 * Shows a request for troops with a bar of filled slots and a button to donate. The parsed request
 * comes in at construction, is replaced by Modify when the message changes, and is lowered by
 * OnDonated after the dialog. Populate works out bar, button and prompts from it and from the
 * player's own donations.
 */
namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>A member asks for troops.</summary>
    public sealed class MessagePanelDonateTroops(
        PageChatBase parentObject, MetaChatMessage message, TroopRequestLine request)
        : MessagePanelBase(parentObject, message)
    {
        readonly XUIProgressBar progressBar = new();
        XUIButton buttonAction = null!;
        /// <summary>
        /// True from Bind to CleanUp; tells OnDonated whether there are still controls to fill.
        /// </summary>
        bool shown;

        protected override SceneObject? Template => Templates.PrefabChatMessageTroopItem;

        static bool HasBootCamp => Profile.BuildingCards.Any(card => card.FID.HasPrefix(MetaCard.BootCampPrefix));

        /// <summary>How many troops the player has given to this request.</summary>
        int Donated => HasBootCamp
            && Profile.FindCard(MiscCards.TroopDonations) is { Collection: { } requests, CollectedRanks: { } counts }
                ? counts.ElementAtOrDefault(requests.IndexOf(MetaID.ToString()))
                : 0;

        public override void Modify(MetaChatMessage chatMessage)
        {
            // A message that cannot be read leaves both the request and the line as they were.
            if (TroopRequestLine.Read(chatMessage) is not { } changed)
                return;

            // Has to precede base.Modify, which calls Populate and so reads the request.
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
            // The bar shows filled slots: 10 in total with 4 remaining gives 6.
            progressBar.SetValue(request.SlotsTotal - request.SlotsRemaining);
            progressBar.Update();

            // Donated looks up this request's id in the card's Collection and takes the count at
            // the same index of CollectedRanks. An id not found gives index -1, and so 0.
            var donated = Donated;
            // Closed when the slots are full or the player has reached the limit. Others' requests
            // show either the button or the prompts; the player's own shows neither.
            var open = request.SlotsRemaining > 0 && donated < Tunables.DonateTroopLimit;
            buttonAction.GetUIButton()!.SetShown(!own && open);

            Prompt("TextBlock: Prompt1", TextManager.Msg("CARTELMESSAGE_TroopRequest_PostPrompt1"));
            Prompt("TextBlock: Prompt2", TextManager.Msg(
                "CARTELMESSAGE_TroopRequest_PostPrompt2",
                ("<VALUE>", MenuMode_Helpers.FormatNumber(donated))));

            void Prompt(string name, string text)
            {
                var prompt = GoPanel.Need<UITextBlock>(name);
                prompt.Text = text;
                prompt.SetShown(!own && !open);
            }
        }

        void OnClickAction(UIControl control)
        {
            // Without a boot camp Donated is 0, so the button can still be on offer; the click
            // then explains what is missing.
            if (!HasBootCamp)
            {
                MenuMode_Helpers.ShowNotice(
                    "TROOPS_Donate_NoBootCamp_Title", "TROOPS_Donate_NoBootCamp_Prompt",
                    "TROOPS_Donate_NoBootCamp_ButtonText");
                return;
            }

            ModalTroopDonateDialog.InvokeAsync(
                MetaID, Donated, Tunables.DonateTroopLimit, request.SlotsRemaining, OnDonated);
        }

        /// <summary>Polls go on behind the dialog: they may have filled more slots, or taken the row away.</summary>
        void OnDonated(int slotsRemaining)
        {
            // Compared before the request changes. With 5 slots open and 3 returned, troops were
            // given and 3 is kept; if a poll has already brought it down to 2, the 2 stays and
            // there is no sound or animation.
            var given = slotsRemaining < request.SlotsRemaining;
            request = request with { SlotsRemaining = Math.Min(slotsRemaining, request.SlotsRemaining) };
            if (!shown)
                return;

            Populate();
            if (!given)
                return;

            Audio.Post("Hud/Star");
            progressBar.GetUIElement()!.PopUp(from: 1.2f);
        }
    }
}
