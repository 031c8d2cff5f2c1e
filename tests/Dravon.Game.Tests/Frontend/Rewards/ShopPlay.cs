using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>What a player does in the shop and the club.</summary>
static class ShopPlay
{
    extension(PlayedGame game)
    {
        public int Gems => game.Player.Commodity(Commodities.Gem);

        public void OpenShop()
        {
            game.Driver.Wait(0.5f);
            game.Tap(ResourceManager.Instance.GetGemShopButton()!);
            game.WaitForShop();
        }

        public void WaitForShop()
        {
            game.WaitUntil(ModalShopDialog.GetIsActive, "the shop");
            game.Driver.Wait(1.2f);
        }

        /// <summary>Taps what is for sale, and waits for the store to speak.</summary>
        public void Order(string button)
        {
            game.Driver.Tap(button);
            game.Driver.WaitFor("Button: Action");
            game.Driver.Wait(0.3f);
        }

        public void WaitForShopToClose() => game.WaitUntil(() => !ModalShopDialog.GetIsActive(), "the shop to close");

        /// <summary>Lets the command that the act leads to fail, and takes the error's way through a new boot.</summary>
        public void FailNextCommand(bool serverIsGone, Action act)
        {
            if (serverIsGone)
                game.StopServer();
            else
                game.Transport.SetMsgNonce(-5);
            act();
            game.WaitUntil(() => Window.Asking, "the error", 120);
            if (serverIsGone)
                game.StartServer();
            game.Driver.Tap(serverIsGone ? "Restart" : "Reload");
            game.WaitUntil(() => !PlayedGame.FrontEndIsOpen, "the boot");
            game.WaitForFrontEnd();
            game.Driver.Wait(1);
        }
    }

    /// <summary>For nine days neither raiders nor the calendar come.</summary>
    public static void UndisturbedCaptain(PlayerProfile player)
    {
        RegularCaptain(player);
        player.Troops.ShieldUntil = new ServerTime(player.Now.AddDays(9));
        player.Add(DailyGiftRule.Calendar).TS = [new ServerTime(player.Now.AddDays(9))];
    }

    /// <summary>For whom all crates are open, because the first login was long ago.</summary>
    public static void RegularCaptain(PlayerProfile player)
    {
        PreparedPlayers.Captain(player);
        player.Record.FirstLogin = new ServerTime(player.Now.AddDays(-15));
    }

    /// <summary>The text of the first element of that name that shows.</summary>
    public static string? Shown(string name) =>
        SceneObject.All<UITextBlock>().First(block => block.Name == name && block.GetIsVisibleInHierarchy()
            && block.Host.ActiveInHierarchy).Text;
}
