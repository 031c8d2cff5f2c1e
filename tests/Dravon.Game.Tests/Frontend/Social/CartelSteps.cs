/*
 * Prepares players for cartel tests and steers the chat and cartel screens of a running game.
 * Loner, Member and Leader build on one another and serve as the setup callbacks of
 * PlayedGame.Start, so they work on the profile rather than on the screen. The extension methods
 * then tap scene objects by name and wait for screens, while Rows and Message read back what is
 * visible.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Steps that the tests of cartels share.</summary>
static class CartelSteps
{
    /// <summary>From the top of the list down.</summary>
    public static string[] Rows(string prefix) =>
    [
        .. SceneObject.All<UIStackPanel>(inactive: false).Where(list => list.GetIsVisibleInHierarchy())
            .SelectMany(list => list.Children)
            .Where(row => row.Name.HasPrefix(prefix))
            .Select(row => row.Name[prefix.Length..]),
    ];

    /// <summary>
    /// Gives "" both when no dialog is alive and when the fetched one is closed, so a test can
    /// compare with "" to prove that no message came up.
    /// </summary>
    public static string Message => ModalGenericDialog.FetchDialog().Alive is { IsOpen: true } box
        ? box.Host.Need<UITextBlock>("TextBlock:Title").Text
        : "";

    /// <summary>A captain in the beginners' cartel, whom no raider disturbs.</summary>
    public static void Member(PlayerProfile player)
    {
        Loner(player);
        CartelMembership.Enter(player, "cartel0");
    }

    public static void Leader(PlayerProfile player)
    {
        Member(player);
        player.State<CartelLedger>().OwnRank = MetaCartelRank.Leader;
    }

    public static void Loner(PlayerProfile player)
    {
        player.Seed(1);
        PreparedPlayers.Captain(player);
        // Thirty days count from the player's own clock, so tests that jump ahead by minutes stay
        // well inside the shield.
        player.Troops.ShieldUntil = new ServerTime(player.Now.AddDays(30));
    }

    extension(PlayedGame game)
    {
        public void OpenChatAt(string tab) => game.Run($"""
            tap "Button: Chat"
            wait 1
            tap "Button: Tab {tab}"
            wait 1
            """);

        public void OpenOwnCartel()
        {
            game.OpenChatAt("Cartel");
            game.Driver.Tap("Button: Info");
            game.WaitForMembers(MenuModes.Cartel);
        }

        /// <summary>After joining, the chat opens by itself.</summary>
        public void ComeHome()
        {
            game.WaitForScreen(MenuModes.MainMenu);
            game.Run("wait 2\nscreenshot cartel-joined.png\nback\nwait 1");
        }

        public void WaitForMembers(MenuModes mode)
        {
            game.WaitForScreen(mode);
            game.Driver.Wait(1.2f);
        }

        /// <summary>Chooses from the menu of a member's row.</summary>
        public void Choose(string member, string optionKey)
        {
            // Taps go by name, so the button first gets a name that holds the member; otherwise
            // the tap could land on another row's menu.
            SceneObject.Named($"Member: {member}")!.Need("Button: Menu").Name = $"Menu: {member}";
            game.Driver.Tap($"Menu: {member}");
            game.Driver.Wait(0.4f);
            game.Driver.Screenshot("cartel-member-menu.png");
            // The option is found by its translated label, not its position; Single throws unless
            // exactly one button matches, so a missing or doubled option fails here.
            var option = ModalPopupMenuDialog.FetchDialog()!.Host.AllBelow<UIButton>().Single(button =>
                button.Name.HasPrefix("Button: Option")
                && button.Host.AllBelow<UITextBlock>().Any(text => text.Text == TextManager.Msg(optionKey)));
            game.Driver.Tap(option.Name);
        }

        /// <summary>Waits for the message, and presses its button.</summary>
        public void Confirm(string titleKey)
        {
            game.WaitUntil(() => Message == TextManager.Msg(titleKey), titleKey, seconds: 10);
            game.Driver.Wait(0.3f);
            game.Driver.Tap("Button: Action");
            game.Driver.Wait(0.3f);
        }
    }
}
