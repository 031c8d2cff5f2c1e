using Dravon.Game.Tests;
using Dravon.Server;
using QOR;

namespace Dravon.Bench;

// What is given, won and bought.
sealed partial class Gallery
{
    void Gifts()
    {
        Play(
            player =>
            {
                PreparedPlayers.LessonsDone(player);
                player.Add(DailyGiftRule.Calendar).Value = 7;
                player.Record.DEPRECATED_RainDay = 3;
            },
            greetings: true);
        game.Restart(away: TimeSpan.FromDays(2), wait: false);
        Show("calendar", """wait for "Button: Claim" """, after: 1.5f);
        game.Driver.Tap("Button: Claim");
        game.TapThroughReveal();
        Show("bonus game", """wait for "Button: Play" """);
        Show("ready", """tap "Button: Play" """, after: 0.8f);
        game.Driver.Wait(3);
        for (var swipe = 0; CashSwipe.Instance.Mode != CashSwipe.SwipeMode.TimeUp; swipe++)
        {
            game.Driver.Drag(new Vector2(0.5f, 0.25f), new Vector2(0.5f, 0.55f), seconds: 0.15f);
            game.Driver.Wait(0.15f);
            if (swipe == 18)
                Show("running", after: 0);
        }

        Show("over", after: 0.5f);
        game.TapThroughReveal();
        Show("claimed", """tap "Button:Calendar" """, after: 1.5f);
        Back();
        Show("ashore", """tap "Button:Ashore" """);
    }

    void Quests()
    {
        Play(player =>
        {
            PreparedPlayers.FinishTutorial(player);
            player.Grant(["commodityTutorial:4", "commodityGold:5000"]);
        });
        Show("done");
        game.Driver.Tap("Button:Quest");
        game.WaitUntil(() => QuestManager.Instance.QuestCollected("q01") && MenuController.IsFreeForInput, "the first");
        Show("next", after: 0.4f);
        Play(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.Give(Commodities.XP, 250);
        });
        Show("captain's level", """wait for "Button: Continue" """);
    }

    void Reveal()
    {
        string[] won = ["squad0001_1_1", "squad0011_1_1", "squad0021_1_1", "squad0026_1_1", "squad0031_1_1", "commodityGem:25"];
        Play(player =>
        {
            Mabel(player);
            CartelMembership.Enter(player, "cartel0");
            player.Grant(won[1..5]);
        });
        ModalCardRewardDialog.InvokeAsync_Gacha(
            "", ModalCardRewardDialog.RewardType.GachaPremium_Legendary, new() { FriendlyIDs = won }, showInterstitial: false, null);
        game.WaitUntil(ModalCardRewardDialog.IsActive, "the reveal");
        Show("chest", after: 0.45f);
        var dialog = ModalCardRewardDialog.FetchDialog()!.Host;
        foreach (var name in (string[])["common", "rare", "epic", "legendary", "super legendary", "gems"])
        {
            if (name == "epic")
            {
                var stage = dialog.Transform.Parent!.Host.Need<TimelineController>("PF_HUD_CardRevealCrate");
                game.WaitUntil(() => stage.Time is > 1.55f and < 2, "the card's back");
                Show("back of a card", after: 0);
            }

            game.WaitUntil(() => dialog.Need("CardReward").Active, "the card's face");
            Show(name, after: 1.2f);
            game.Driver.Tap("Button: Dismiss");
        }
    }

    void Packs()
    {
        Play(Mabel);
        game.OpenPacks();
        Show("all");
        var packs = MenuController.FindUIElement("Panel: Cards")!.Transform;
        game.Tap(packs.Child(2).Host.Need("Body: Free").Need<UIButton>("UI Purchase Button"));
        game.TapThroughReveal();
        Show("free one waits");
        game.Tap(packs.Child(1).Host.Need<UIButton>("Button: Header"));
        Show("second");
        game.Run("drag 0.5 0.3 to 0.5 0.7\nwait 1");
        game.Tap(packs.Child(3).Host.Need<UIButton>("Button: Header"));
        Show("golden tickets");
    }

    void Shop()
    {
        Play(Mabel);
        game.OpenShop();
        Show("crates");
        game.Order("Button: vuxgems2");
        Show("asks");
        game.Driver.Tap("Button: Action");
        Show("pays", after: 0.5f);
        game.WaitForShopToClose();
        game.OpenShop();
        Show("waits");
        Back();
        Show("free gems", """tap "Button: Free Gems" """);
        Back();
        game.OnTheMap().OpenShop();
        Show("over the sea");
    }

    void Offers()
    {
        Play(PreparedPlayers.LessonsDone);
        Show("starter", """tap "Button: Offer" """, after: 2);
        Play(
            player =>
            {
                ShopPlay.UndisturbedCaptain(player);
                player.Record.ConsumedOffers = ["offerStarter"];
            },
            greetings: true);
        game.Restart(away: TimeSpan.FromDays(3));
        game.WaitForScreen(MenuModes.Offer);
        Show("season ticket");
    }

    void Guests()
    {
        Play(player =>
        {
            Mabel(player);
            player.Holds(Commodities.VIP, 575);
        });
        game.Driver.Tap("Button:VIPClub");
        game.WaitForScreen(MenuModes.VIP);
        Show("club");
        game.Tap(MenuController.GetSceneRootNode("MenuScene_VIP")!.Need("Grid: Buff 3").Need<UIButton>("Button: Info"));
        Show("advantage");
    }
}
