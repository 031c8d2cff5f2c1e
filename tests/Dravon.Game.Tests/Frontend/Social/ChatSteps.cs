using Dravon.Server;
using Tab = Dravon.ChatWindow.ActiveTab;

namespace Dravon.Game.Tests;

/// <summary>What a player does and sees in the chat window.</summary>
static class ChatSteps
{
    static SceneObject Strip => ModalLeftStripDialog.GetUIRoot()!.Host;

    /// <summary>A captain with a name and the first letters.</summary>
    public static void Mabel(PlayerProfile player)
    {
        CartelSteps.Loner(player);
        player.Record.Name = new MetaUTF8String("Mabel");
        Inbox.Of(player).Welcome(player);
    }

    public static void Member(PlayerProfile player)
    {
        Mabel(player);
        CartelMembership.Enter(player, "cartel0");
    }

    public static void WithLinesOfAllKinds(PlayerProfile player)
    {
        Member(player);
        var (chat, inbox, world) = (CartelChat.Of(player), Inbox.Of(player), player.World);
        var mate = ChatAuthor.Of(player.CartelMembers()[1], player.Cartel());
        var card = player.Cards.Last(card => card.FID.HasPrefix("squad")).FID;
        chat.Say(mate, player.Now.AddMinutes(-4), CartelChat.Donated, "Mabel", "attributeTroopRunner_1:3");
        chat.Say(ChatAuthor.Of(player), player.Now.AddMinutes(-3), "CARTELMESSAGE_Brag_Gacha", card);
        chat.Say(
            mate, player.Now.AddMinutes(-2), "CARTELMESSAGE_RequestHelp_Mission_Body", "day1:0", "MISSION_day1");

        var other = player.FindCartel(world.Cartels[1].ID)!;
        inbox.Post(Inbox.Letter.FromCartel(MetaMessageType.MsgTypeCartelInvite, other, mate.ID), player);
        inbox.Post(Inbox.Letter.FromCartel(MetaMessageType.MsgTypeCartelJoinDeny, other, mate.ID), player);
        inbox.Post(Inbox.Letter.Gift("INBOX_SlowParcel_Title", "INBOX_SlowParcel_Body", ["packCommon"]), player)
            .ClaimDate = new ServerTime(player.Now.AddHours(2));
        var lost = player.Data.Definitions.CardDefinitions<RBaseCardDefinition>().First().FriendlyID;
        inbox.Post(Inbox.Letter.LostBase(lost, mate.Name, $"{other.Name}"), player, player.Now.AddHours(-3));
    }

    extension(PlayedGame game)
    {
        /// <summary>Those of the page that shows, from the top.</summary>
        public List<SceneObject> ChatRows =>
        [
            .. Strip.Need($"Grid: Page {ChatWindow.GetTab()}").Need<UIStackPanel>("StackPanel: Messages").Children
                .Where(row => row.Visibility == UIElement.VisibilityType.Visible).Select(row => row.Host),
        ];

        public bool ChatButtonHasBadge => Strip.Need("Notify Icon").ActiveInHierarchy;

        public bool TabHasBadge(Tab tab) =>
            Strip.Need($"Button: Tab {tab}").Need("UI BottomStrip Notification Icon").ActiveInHierarchy;

        public void OpenChat(Tab tab)
        {
            if (!ModalLeftStripDialog.IsChatWindowActive())
                game.Run("wait 0.5\ntap \"Button: Chat\"\nwait 1");
            game.Run($"tap \"Button: Tab {tab}\"\nwait 1");
        }

        public void CloseChat() => game.Run("tap \"Button: Chat\"\nwait 1");

        public void Write(string line)
        {
            game.Driver.Tap("Button: Enter Message");
            game.Driver.Type(line);
            game.Driver.Wait(0.3f);
        }

        public void TapIn(SceneObject row, string button)
        {
            game.Tap(row.Need<UIElement>(button));
            game.Driver.Wait(0.5f);
        }

        /// <summary>Opens the menu of the row's author, and chooses by the key of the label.</summary>
        public void Choose(SceneObject row, string key)
        {
            game.TapIn(row, "Button: Menu");
            game.ChooseOption(key);
        }

        public void ChooseOption(string key)
        {
            var option = ModalPopupMenuDialog.FetchDialog()!.Host.AllBelow<UIButton>()
                .First(button => button.Host.Below<UITextBlock>("TextBlock").Alive?.Text == TextManager.Msg(key));
            game.Run($"tap \"{option.Host.Name}\"\nwait 0.6");
        }
    }

    extension(SceneObject row)
    {
        public string Author => row.Need<UISystemText>("SystemText: Name").Text;

        public string Line => row.Need<UISystemText>("SystemText: Message").Text;

        public string Title => row.Need<UISystemText>("SystemText: Title").Text;

        public string Shows(string textBlock) => row.Need<UITextBlock>(textBlock).Text;
    }
}
