/*
 * Plays the shop, the offers, the event badge, the free gems and the guest club through the
 * running game, by tapping named controls and then comparing gems, screens and texts.
 * PlayedGame.Start gets a callback that prepares the player, so the expected numbers depend on
 * which captain a test begins with. A purchase goes through OpenShop, then Order, which taps a
 * crate and waits for the store's question, then "Button: Action" to accept or "Button: Action2"
 * to decline. Gems are compared after the shop has closed or the reveal is over. Tests that lose
 * the server, skip time or restart check that the result stays the same.
 */
using Dravon.Server;
using static Dravon.Game.Tests.ShopPlay;

namespace Dravon.Game.Tests;

/// <summary>
/// Gem counts build on the 600 that a captain has at the start: vuxgems1 adds 20, vuxgems2 adds 45
/// and vuxgems3 adds 100. A change to the prepared captain or to a crate's content moves these
/// sums.
/// </summary>
public sealed class ShopTests
{
    /// <summary>
    /// Searches below the crate's own button, so that the price of another crate cannot be taken
    /// for this one.
    /// </summary>
    static string? Price(string product) => ModalShopDialog.FetchDialog()!.Host
        .Need($"Button: {product}").Need<UISystemText>("SystemText:GoldPrice").Text;

    /// <summary>
    /// Starts at home and ends there after a restart, so it can be called several times in a row.
    /// Single throws unless the player owns exactly one card with the barge prefix when the raid is
    /// over.
    /// </summary>
    static void RaidACaptain(PlayedGame game)
    {
        game.OnTheMap().LookAtPlot();
        // This control has no space after the colon, while the one on the island below has; they
        // are two different names.
        game.Driver.Tap("Button:Attack");
        game.WaitForIsland();
        game.Driver.Tap("Button: Attack");
        game.WinRaid();
        game.LeaveResults();

        // Home, with room in the harbour for the next barge.
        game.Server.Edit(game.Profile.GetUID(), player =>
            player.Remove(player.Cards.Single(card => card.FID.HasPrefix(MiscCards.BargePrefix))));
        // The edit is made on the server's side, and the restart lets the game begin from the
        // player without the barge.
        game.Restart();
    }

    /// <summary>
    /// The limit lies on the whole price, not on what is lacking. With 100 gold held, a price of
    /// room + 1 leaves only room - 99 to be raided, which would fit by itself, and yet the raid is
    /// refused.
    /// </summary>
    [Fact]
    public void A_raid_is_offered_only_for_goods_that_the_stores_can_hold()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Holds(Commodities.Gold, 100);
        });
        var room = game.Profile.Rules.StorageCapacity(Commodities.Gold)!.Value;

        Assert.True(IsRaidOffered(price: room));
        Assert.Contains("raiding for Gold", Shown("TextBlock:Prompt"));
        Assert.False(IsRaidOffered(price: room + 1));
        Assert.Contains("Build bigger ones", Shown("TextBlock:Prompt"));

        // Opens the dialog for a price and leaves it open, because the caller reads its prompt
        // next. Each prompt must therefore be checked before the following call.
        bool IsRaidOffered(int price)
        {
            ModalPurchaseResourceDialog.OfferShortfall(() => [new(Commodities.Gold, price)], null);
            return SceneObject.Named("Button: Raid Gold")!.Get<XUIButtonHelper>()!.IsEnabled;
        }
    }

    /// <summary>
    /// Goes through three ends of an order on one player: declined at 600 gems, paid at 645, and
    /// refused with 645 unchanged.
    /// </summary>
    [Fact]
    public void A_crate_can_be_declined_and_taken_and_an_early_tap_is_refused()
    {
        using var game = PlayedGame.Start(RegularCaptain, pictures: true);
        game.Driver.Wait(1);
        game.Driver.Screenshot("shop-home.png");
        game.OpenShop();
        game.Driver.Screenshot("shop.png");

        game.Order("Button: vuxgems2");
        game.Driver.Screenshot("shop-asks.png");
        game.Driver.Tap("Button: Action2");
        game.WaitForShopToClose();
        Assert.Equal(600, game.Gems);

        game.OpenShop();
        game.Order("Button: vuxgems2");
        game.Driver.Tap("Button: Action");
        game.Driver.Wait(0.5f);
        game.Driver.Screenshot("shop-pays.png");
        game.WaitForShopToClose();
        Assert.Equal(645, game.Gems);

        // All crates were open at the start, as RegularCaptain puts the first login 15 days back.
        // Taking vuxgems2 is what makes vuxgems1 wait now.
        game.OpenShop();
        game.Driver.Screenshot("shop-waits.png");
        game.Order("Button: vuxgems1");
        Assert.Contains("still at sea", Shown("TextBlock:Prompt"));
        game.Driver.Back();
        game.WaitForShopToClose();
        Assert.Equal(645, game.Gems);

        game.OpenShop();
        game.Driver.Tap(0.02f, 0.5f); // beside it
        game.WaitForShopToClose();
        Assert.True(MenuController.IsFreeForInput);
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// The settings file carries the payment over the kill. Both restarts begin from the same saved
    /// bytes, so the payment is reported again each time, and the gems must go from 600 to 700 once
    /// and stay there.
    /// </summary>
    [Fact]
    public void A_crate_pays_exactly_once_although_the_game_is_killed_between_payment_and_report()
    {
        using var game = PlayedGame.Start(RegularCaptain);
        var settings = Path.Combine(Files.Data, "settings.txt");
        game.OpenShop();
        game.Order("Button: vuxgems3");
        // The server has to go after the store's question but before the answer, so that the
        // payment is made and its report finds nobody.
        game.StopServer();
        game.Driver.Tap("Button: Action");
        var onDisk = File.ReadAllBytes(settings); // all that a killed game leaves

        // First the report is lost, then its answer.
        for (var start = 0; start < 2; start++)
        {
            // Putting the old bytes back undoes what the game has saved since. In the second round
            // the server already knows the payment, but the game does not know that it does.
            game.Restart(meanwhile: () => File.WriteAllBytes(settings, onDisk));
            // Gems compared while the report is still under way would prove nothing.
            game.WaitUntil(() => !PurchaseManager.Instance.IsReporting, "the report");
            Assert.Equal(700, game.Gems);
        }

        game.OpenShop();
        // Taking vuxgems3 closed this crate for four days, of which a few moments have passed,
        // hence 3d 23h. Skipping four days goes past the end, and the short wait lets the open
        // shop renew its label.
        Assert.StartsWith("In 3d 23h", Price("vuxgems1"));
        game.Driver.Skip(TimeSpan.FromDays(4));
        game.Driver.Wait(2.1f);
        Assert.Equal("Free", Price("vuxgems1"));
        game.Order("Button: vuxgems1");
        game.Driver.Tap("Button: Action");
        game.WaitForShopToClose();
        Assert.Equal(720, game.Gems);
    }

    /// <summary>
    /// An offer without gems keeps the shop from being filled. The second call comes while the
    /// first is still at work, and a single answer must be enough for both: no message, veil,
    /// camera or model may remain.
    /// </summary>
    [Fact]
    public void A_shop_that_cannot_be_filled_says_so_and_leaves_nothing_behind()
    {
        using var game = PlayedGame.Start();
        OfferManager.Instance.GetOffer("offerGems4")!.Gems = 0;
        ModalShopDialog.InvokeAsync();
        ModalShopDialog.InvokeAsync();
        game.Answer("Button: Action");
        game.Driver.Wait(1);

        Assert.False(ModalShopDialog.GetIsActive() || MenuController.UIShop2DOverlayCamera!.Host.Active);
        Assert.Empty(ModalShopDialog.FetchDialog()!.Host.AllBelow<UIModelFrame>());
        Assert.False(game.Driver.Sees("Button: Action") || MenuController.Instance.UIHelper.FaderActive);
    }

    /// <summary>
    /// The crate is tapped only once. The retry has to carry the same order on to the store's
    /// question, or the answer below finds nothing to tap.
    /// </summary>
    [Fact]
    public void An_order_that_does_not_reach_the_server_goes_on_after_a_retry()
    {
        using var game = PlayedGame.Start(RegularCaptain);
        var gems = game.Gems;
        game.OpenShop();
        game.StopServer();
        game.Driver.Tap("Button: vuxgems1");
        game.Driver.WaitFor("Try again", seconds: 120);
        game.StartServer();
        game.Driver.Tap("Try again");

        game.Answer("Button: Action");
        game.WaitForShopToClose();
        Assert.Equal(gems + 20, game.Gems);
    }

    /// <summary>
    /// A second press begins while the order is on its way and ends when the store's question is
    /// already up. It must neither order again nor answer the question.
    /// </summary>
    [Fact]
    public void A_crate_that_is_touched_again_as_the_store_speaks_is_ordered_once()
    {
        using var game = PlayedGame.Start(UndisturbedCaptain);
        game.OpenShop();
        // Tap and Press take shares of the window, so the centre in pixels is divided by its size:
        // (540, 960) in a window of 1080 by 1920 gives (0.5, 0.5). It is taken now, before
        // anything covers the crate.
        var crate = Driver.Locate!("Button: vuxgems1")!.Value.Center / new Vector2(Window.Width, Window.Height);

        game.Transport.Enabled = false; // the server takes its time
        game.Driver.Tap(crate.X, crate.Y);
        Assert.True(UIHelper.GetWaitDialogGo()!.Active);
        game.Driver.Press(crate.X, crate.Y);
        game.Transport.Enabled = true;
        // The finger is still down here. Releasing it only when controls take input again is what
        // puts the end of the touch under the store's question.
        game.WaitUntil(() => UIManager.Instance.ProcessControlEvents, "the store");
        game.Driver.Release();

        game.Driver.Tap("Button: Action2");
        game.WaitForShopToClose();
        game.Driver.Wait(1);
        // A second order would show itself here as another question after the first was declined.
        Assert.False(UIRoot.IsModalActive());
        game.OpenShop();
    }

    /// <summary>
    /// The mark goes away with the visit and stays away after a restart. Later restarts move the
    /// calendar, first to an event that gives this player no mark, then to one that has ended,
    /// where the badge itself is gone.
    /// </summary>
    [Fact]
    public void The_events_badge_leads_to_its_screen_and_then_loses_its_mark()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.Driver.Wait(0.5f);
        Assert.True(IsMarked());
        game.Driver.Tap("Button: Quest Event");
        game.WaitForScreen(MenuModes.QuestEvent);
        game.Run("tap \"Button: Tab Booster\"\nwait 1\nback");
        game.WaitForScreen(MenuModes.MainMenu);
        game.Driver.Tap("Button: Quest Event");
        game.WaitForScreen(MenuModes.QuestEvent);
        Assert.True(game.Driver.Sees("Grid: Page Booster")); // the page that was seen last

        game.Restart();
        game.Driver.Wait(0.5f);
        Assert.False(IsMarked());

        game.Restart(TimeSpan.FromDays(8)); // into a war of cartels, and the player is in none
        game.Driver.Wait(0.5f);
        Assert.False(IsMarked());

        // Picks a solo event that has not begun, and lands ten minutes after its active time. If
        // it starts in 2 days and is active for 3, the game stays away for 5 days and 10 minutes.
        // First throws if no such event is left in the calendar.
        var missed = QuestEventManager.Instance.Events.First(
            coming => coming.GetIsSoloEvent() && coming.StartDate.SpanToServer() > TimeSpan.Zero);
        game.Restart(missed.StartDate.SpanToServer() + TimeSpan.FromDays(missed.ActiveDuration) + TimeSpan.FromMinutes(10));
        Assert.Equal(QuestEventManager.TimerState.Ended, QuestEventManager.Instance.GetActiveEvent()?.GetTimerState());
        game.Driver.Wait(0.5f);
        Assert.False(game.Driver.Sees("Button: Quest Event"));

        static bool IsMarked() => SceneObject.First<UIQuestEventInfo>()!.Host.Need("UI BottomStrip Notification Icon").Active;
    }

    /// <summary>
    /// Compares depth instead of looking at a picture. Bounds.Min.Z is the smallest Z of a part, so
    /// if even that is greater than the veil's, the whole part lies behind it.
    /// </summary>
    [Fact]
    public void In_HD_too_the_chat_covers_the_badges()
    {
        using var game = PlayedGame.Start(
            PreparedPlayers.Captain,
            options: new() { Content = [Repository.Content, Repository.Samples], PictureSize = (1080, 1920) });
        game.OpenChat(ChatWindow.ActiveTab.Global);
        game.Driver.Wait(1);

        // Single also demands that exactly one veil is active while the chat is open.
        var veil = MenuController.CommonElements!.UiElement_faderImages
            .Single(fader => fader.UiBorder.Host.Active).UiBorder;
        var model = SceneObject.First<UIQuestEventInfo>()!.Host.Below<UIModelFrame>()!;
        Assert.All(
            model.Host.AllBelow<Renderer>(), part => Assert.True(part.Bounds.Min.Z > veil.Transform.Position.Z));
    }

    /// <summary>
    /// With no gems the purchase turns into an offer to visit the shop. After the clip the player
    /// must be back among the packs, with the one gem it brought, and not at home.
    /// </summary>
    [Fact]
    public void Gems_that_are_lacking_lead_from_the_price_to_the_shop_where_a_clip_brings_one()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Holds(Commodities.Gem, 0);
        });
        game.OpenPacks();
        game.Driver.Tap("UI Purchase Button");
        game.Driver.Tap("Button: Action");
        game.WaitForShop();

        game.Driver.Tap("Button: AdBased");
        game.Driver.Tap(TextManager.Msg("NATIVE_Close"));
        game.WaitForShopToClose();
        Assert.Equal((1, MenuModes.Gacha), (game.Gems, MenuController.GetMode()));
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// The message is opened while the shop loads and ends up below it, so the store's question has
    /// to wait behind the message. The crate is tapped twice, yet only 20 gems may come.
    /// </summary>
    [Fact]
    public void A_crate_that_is_ordered_while_a_message_waits_below_the_shop_is_asked_about_after_it()
    {
        using var game = PlayedGame.Start(UndisturbedCaptain);
        var gems = game.Gems;
        ModalShopDialog.InvokeAsync();
        ModalGenericDialog.FetchDialog()!.InvokeDialog("News", "The event is over.", "OK"); // while the shop still loads
        game.WaitForShop();
        game.Driver.Tap("Button: vuxgems1");
        game.Driver.Wait(1);
        game.Driver.Tap("Button: vuxgems1"); // nothing was to be seen
        game.WaitForShopToClose();

        // The same name serves two dialogs: the first tap closes the news, the second accepts the
        // store's question that follows it.
        game.Driver.Tap("Button: Action");
        game.Driver.Wait(1);
        game.Driver.Tap("Button: Action");
        game.Driver.Wait(3);
        Assert.Equal(gems + 20, game.Gems);
        Assert.True(MenuController.IsFreeForInput);
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// The notice about used-up clips must leave by itself when the server's day changes, without a
    /// new tap or a restart.
    /// </summary>
    [Fact]
    public void Todays_clips_are_used_up_until_midnight()
    {
        using var game = PlayedGame.Start(player =>
        {
            UndisturbedCaptain(player);
            // UseClip returns false once the day's clips are spent, which ends the loop.
            while (player.UseClip("commodityGemT")) { }
        });
        game.OpenShop();
        game.Driver.Tap("Button: AdBased");
        game.Driver.WaitFor("Button: Action");
        var now = game.Profile.GetServerTime();
        // Measured by the server's clock: at 21:30 this skips two and a half hours, exactly to the
        // next midnight.
        game.Driver.Skip(now.Date.AddDays(1) - now);
        game.Driver.WaitGone("Button: Action", seconds: 2);
        game.Driver.Wait(0.5f);
        game.Driver.Tap("Button: AdBased");
        game.WaitUntil(() => Window.Asking, "the clip");
    }

    /// <summary>
    /// One badge plays two parts: below five won raids it shows the progress, and from the fifth on
    /// it leads to the shop. Once the gems are collected, 650 in all, the badge for the free pack
    /// stands in its stead.
    /// </summary>
    [Fact]
    public void Five_won_raids_bring_the_free_gems_and_the_free_pack_takes_their_badge()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, pictures: true);
        for (var raid = 0; raid < 3; raid++)
            RaidACaptain(game);
        game.Driver.Tap("Button: Free Gems");
        game.Driver.Wait(1);
        game.Driver.Screenshot("free-gems.png");
        Assert.Equal("3/5", Shown("TextBlock: Progress"));
        // A tap in the middle of the window puts the progress away, so that the next raid starts
        // from a free home screen.
        game.Driver.Tap(0.5f, 0.5f);
        game.Driver.Wait(0.5f);

        RaidACaptain(game);
        RaidACaptain(game);
        game.Driver.Tap("Button: Free Gems");
        game.WaitForShop();
        game.Driver.Tap("Button: AdBased");
        game.WaitForShopToClose();
        game.Driver.Wait(0.5f);
        game.Driver.Screenshot("free-gems-collected.png");

        Assert.Equal(650, game.Gems);
        Assert.False(game.Driver.Sees("Button: Free Gems"));
        game.Driver.Tap("Button: Free Gacha");
        game.WaitForScreen(MenuModes.Gacha);
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// The raids are not played but entered as five wins. The guide is then followed by a Novice,
    /// whose 20 moves at most keep a guide that leads nowhere from running on forever.
    /// </summary>
    [Fact]
    public void The_guide_leads_to_the_free_gems_and_lets_go_when_they_are_collected()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, pictures: true, tutorial: true);
        game.Driver.WaitFor("Button: Free Gems");
        game.Edit(player =>
        {
            player.Holds("commodityWinBattle", 5);
            var steps = player.State<ClientData>();
            // Takes out only the steps that begin with freeGems, so that this lesson is open again
            // while the others remain done.
            steps.Texts = [.. steps.Texts.Where(step => !step.HasPrefix("freeGems"))];
        });
        game.Restart();

        var novice = new Novice(game);
        novice.PlayUntil(ModalShopDialog.GetIsActive, mostMoves: 20);
        game.Driver.Wait(2);
        game.Driver.Screenshot("free-gems-guide.png");
        novice.PlayUntil(() => game.Gems == 650, mostMoves: 20);
        game.WaitForShopToClose();

        Assert.False(UITutorialArrow.IsActive() || TutorialDialog.IsActiveCheap());
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// The offer comes with the second hut and lasts 14 days. It is opened in its last minute and
    /// runs out while its screen is still showing, so the tap on Buy must not bring up the store's
    /// question.
    /// </summary>
    [Fact]
    public void The_starter_offer_appears_at_Town_Hut_2_and_expires()
    {
        using var game = PlayedGame.Start();
        Assert.False(game.Driver.Sees("Button: Offer"));

        game.Edit(player => player.Owns("buildingHQ_2", instead: "buildingHQ_1"));
        game.Driver.WaitFor("Button: Offer");
        game.Driver.Wait(1);
        // Leaves about one minute of the offer, enough to open it; the wait of 65 seconds below
        // then surely passes its end.
        game.Restart(away: TimeSpan.FromDays(14) - TimeSpan.FromMinutes(1));
        game.Driver.Tap("Button: Offer");
        game.Driver.WaitFor("Button: Buy");
        game.Driver.Wait(65);
        game.Driver.Tap("Button: Buy");
        game.Driver.Wait(1);
        Assert.False(game.Driver.Sees("Button: Action"));
        game.Driver.Tap("Button: Back");
        game.WaitForFrontEnd();
        Assert.False(game.Driver.Sees("Button: Offer"));
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// The screen is left and opened again before the order, then the order is declined and
    /// repeated, to show that neither uses the offer up. Only the accepted order does.
    /// </summary>
    [Fact]
    public void The_starter_offer_is_shown_with_its_pictures_and_taken_once()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        game.Driver.Tap("Button: Offer");
        game.Driver.Wait(2);
        game.Driver.Tap("Button: Back");
        game.WaitForFrontEnd();
        game.Driver.Tap("Button: Offer");
        game.Driver.Wait(2);
        game.Order("Button: Buy");
        game.Driver.Tap("Button: Action2");
        game.Driver.Wait(1);
        game.Driver.Screenshot("offer-starter.png");
        // 14 days are 336 hours, so a few seconds after the start the clock shows 335:59 and some
        // seconds. The seconds are left out of the comparison.
        Assert.StartsWith("335:59:", Shown("TextBlock:Time"));
        Assert.Equal(3, SceneObject.First<ModalOfferDialog>()!.Host.Need("StackPanel:ListItems").Transform.ChildCount);

        game.Order("Button: Buy");
        game.Driver.Tap("Button: Action");
        Assert.Equal(3, game.TapThroughReveal());
        game.Driver.Wait(1);
        Assert.Equal(200, game.Gems);
        Assert.False(game.Driver.Sees("Button: Offer"));
        Assert.True(MenuController.GetEditorCamera()!.Host.Active);
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// The starter offer is marked as consumed so that the ticket can take its place. After three
    /// days the ticket opens unasked; after the next restart it has to be opened from its badge.
    /// </summary>
    [Fact]
    public void The_season_ticket_opens_by_itself_once_and_is_taken_from_its_badge()
    {
        using var game = PlayedGame.Start(player =>
        {
            UndisturbedCaptain(player);
            player.Record.ConsumedOffers = ["offerStarter"];
        }, pictures: true);
        game.Greetings = true;
        game.Restart(away: TimeSpan.FromDays(3));
        game.WaitForScreen(MenuModes.Offer);
        game.Driver.Screenshot("offer-ticket.png");
        Assert.Equal("200 gems in all", Shown("TextBlock: Daily Reward Total"));
        game.Driver.Back();
        game.WaitForScreen(MenuModes.MainMenu);

        game.Restart();
        game.Driver.Tap("Button: Offer");
        game.WaitForScreen(MenuModes.Offer);
        game.Order("Button: Buy");
        game.Driver.Tap("Button: Action");
        // The reveal must come within five seconds of the payment, and its one card brings the
        // gems from 600 to 660.
        game.WaitUntil(ModalCardRewardDialog.IsActive, "its gems", seconds: 5);
        game.Driver.Wait(3);
        game.Driver.Screenshot("offer-ticket-pays.png");
        Assert.Equal(1, game.TapThroughReveal());
        game.WaitForScreen(MenuModes.MainMenu);
        Assert.Equal(660, game.Gems);
        Assert.False(game.Driver.Sees("Button: Offer"));
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// The three days pass on the map, without a restart, so the ticket first gets its chance when
    /// the raid's results are left. Going back from it must lead to the map, not to the home
    /// screen.
    /// </summary>
    [Fact]
    public void The_season_ticket_that_comes_after_a_raid_leads_on_to_the_map()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Record.ConsumedOffers = ["offerStarter"];
        });
        game.Greetings = true;
        game.Restart();
        game.OnTheMap().Run("skip 3d");
        game.Inspect("isle01");
        game.Driver.Tap("Button: Attack");
        game.WinRaid();
        game.LeaveResults();
        game.WaitForScreen(MenuModes.Offer);
        game.Run("wait 1\nback");

        game.WaitUntil(() => MenuController.GetMode() == MenuModes.Archipelago, "the map, where the calendar waits");
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// The crate brings 225 guest points, from 575 to 800, and that turns the padlock of the third
    /// buff into a tick.
    /// </summary>
    [Fact]
    public void Guest_points_from_a_crate_move_the_meter_and_unlock_a_level()
    {
        using var game = PlayedGame.Start(player =>
        {
            RegularCaptain(player);
            player.Holds(Commodities.VIP, 575);
        }, pictures: true);
        game.Driver.Tap("Button:VIPClub");
        game.WaitForScreen(MenuModes.VIP);
        var root = MenuController.GetSceneRootNode("MenuScene_VIP")!;
        // Kept from before the purchase and read again after it, so the screen below the shop has
        // to update this very image.
        var state = root.Need("Grid: Buff 3").Need<UIImage>("Image: State");
        Assert.Equal("Icon_Padlock", state.AtlasSprite);

        game.Driver.Tap("Button: Get Gems");
        game.WaitForShop();
        game.Order("Button: vuxgems5");
        game.Driver.Tap("Button: Action");
        game.WaitForShopToClose();
        game.Driver.Wait(2);
        // Tapped as an element found below its own grid, since a name alone would not tell which
        // buff is meant.
        game.Tap(root.Need("Grid: Buff 3").Need<UIButton>("Button: Info"));
        game.Driver.Wait(0.5f);
        game.Driver.Screenshot("guests.png");

        Assert.Equal(("800", "Image_Tick"), (Shown("TextBlock: Current"), state.AtlasSprite));
        // The fill is not simply points divided by a maximum: 126 times 3 2/9 is 406, plus 19
        // makes 425, and 425 of 649 is about 0.655. The tolerance of 0.002 is little more than one
        // of the 649 parts.
        Assert.Equal((19 + 126 * (3 + 2 / 9f)) / 649, root.Need<UIImage>("Image: Bar Fill").FillAmount, 0.002f);
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// All letters but the guest's gift are removed beforehand, so the button that is tapped can
    /// only belong to that gift. Its single card brings two gems, from 600 to 602.
    /// </summary>
    [Fact]
    public void A_guests_gems_are_collected_from_the_inbox()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Holds(Commodities.VIP, 200);
            Inbox.Of(player).Letters.RemoveAll(letter => letter.Message.Strs![0].Text != "INBOX_GuestGift_Title");
        });
        game.OpenChat(ChatWindow.ActiveTab.Rewards);
        game.Driver.Tap("Button: Action");

        Assert.Equal(1, game.TapThroughReveal());
        Assert.Equal(602, game.Gems);
    }

    /// <summary>
    /// Only a closed pair of brackets at the end is cut off, together with the spaces around the
    /// title. The second title has brackets that do not form such a pair, so it loses nothing but
    /// its outer spaces.
    /// </summary>
    [Theory]
    [InlineData("Pouch (Dravon) ", "Pouch")]
    [InlineData(" a) b (c ", "a) b (c")]
    public void A_title_loses_what_the_store_adds_in_brackets(string title, string shown) =>
        Assert.Equal(shown, ModalShopDialog.TrimTitle(title));
}
