/*
 * Drives the options screen as a player would: profile and name, experience offers, cartel,
 * switches, languages and help links. Most tests come in through OptionsScreen.Open, act by
 * scripted taps, then compare the screen's texts with the profile, the managers or the server's
 * pages. What should last is checked again after a restart, and what should be dropped is left
 * unconfirmed first. Changing the language restarts the game, so those tests wait for the old
 * screens to go before they touch the new ones.
 */
using static Dravon.Game.Tests.OptionsScreen;

namespace Dravon.Game.Tests;

public sealed class OptionsTests
{
    /// <summary>
    /// Ends in a line break, so that further commands can follow it in the same script.
    /// </summary>
    const string ToTheEnd = "drag 0.5 0.3 to 0.5 0.9\nwait 1\n";

    /// <summary>
    /// Gives the object that the running game reads, so a value written here takes effect in the
    /// screens opened afterwards.
    /// </summary>
    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    [Fact]
    public void The_profile_shows_true_figures_takes_a_new_name_and_leads_to_the_skills()
    {
        using var game = Open(
            player =>
            {
                // Holds the aim skill at level 3 in place of level 0, which means three upgrades
                // have been paid for.
                player.Holds("commodityTrophy", 864).Holds("commodityDonateTroop", 1234).Holds("commodityVIP", 400)
                    .Owns(AttributeCardDefinition.Carrier).Owns("attributeSkAim_3", instead: "attributeSkAim_0");
                player.Give("commodityWinBattle", 7, Dravon.Server.PlayerProfile.Source.PvP);
            },
            pictures: true);
        // A level's card carries the price of the step to the next, so levels 0, 1 and 2 add up to
        // what level 3 has cost.
        var spent = Enumerable.Range(0, 3).Sum(level => CommodityLists.MergeCommoditiesMap(CardDefinitionManager.Instance
            .CardDefinition<AttributeCardDefinition>($"attributeSkAim_{level}")!.LevelUpCost)[Commodities.Hero]);
        game.Run("tap \"Button: Rename\"");
        // Taps four units inside the corner where the name begins, which puts the cursor before
        // its first letter.
        game.Driver.TapAt(Driver.Locate!("SystemText: Name")!.Value.Min + new Vector2(4)); // the name itself is typed into
        Input.SimulateText("Dr ");
        game.Driver.Wait(0.1f);
        // The typed text has to stand in front of the old name, not behind it or in its place.
        Assert.Equal($"Dr {game.Profile.GetName()}", TextEntry.Current!.Text);
        TextEntry.Current.Text = "";
        // The spaces around the name are typed on purpose: the screen must show it without them.
        game.Run("type \" Zoë \"\nwait 1\nscreenshot options-profile.png");

        Assert.Equal("Zoë", Root.Need<UISystemText>("SystemText: Name").Text);
        // The labels stand in the same order as the expected figures, and each is read through
        // OptionsScreen.Text. Thousands are grouped, so 1234 appears as 1,234.
        Assert.Equal(
            [$"{game.Profile.GetHeroXPLevel()}", "864", "1,234", "7", $"{spent}", $"{game.Profile.HeroPoints}"],
            ((string[])["Level", "Trophies", "Troops Donated", "Attacks Won", "Spent", "Remaining"]).Select(Text));

        game.Run("tap \"Button: Rename\"");
        TextEntry.Current!.Text = "Zoë II";
        // Changing tabs with the entry still open has to close it and keep the name, which the
        // restart below confirms.
        game.Run("tap \"Button: Tab Help\"\ntap \"Button: Tab Profile\"");
        Assert.Null(TextEntry.Current);
        game.Run("tap \"Button: Review\"\nwait for \"Skill: attributeSkAim\"\nback\nwait for \"Button: Review\"");
        game.Run($"wait 1\n{ToTheEnd}screenshot options-profile-end.png\nback\nwait for \"Button: Squad\"");
        game.Restart();
        Assert.Equal("Zoë II", game.Profile.GetName());

        game.EnterOptions();
        game.Driver.Tap("Button: Rename");
        // Never confirmed, so the forced restart must drop it and leave the name from before.
        TextEntry.Current!.Text = "Zo";
        // Held so that the wait can watch this very object: it compares equal to null once it is
        // destroyed, whereas Instance might already give its successor.
        var menu = MenuController.Instance;
        ServerErrorHandler.ForceRestart();
        game.WaitUntil(() => menu == null, "the restart");
        game.WaitForFrontEnd();
        Assert.Equal("Zoë II", game.Profile.GetName());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Bought_experience_fills_the_bar_before_the_level_is_celebrated_and_a_clip_gives_some_too()
    {
        using var game = Open(player => player.Holds(Commodities.Gem, 1000));
        var (level, experience) = (game.Profile.GetHeroXPLevel(), SocialLeaderboards.GetTotalXP());
        game.Run(ToTheEnd);
        Assert.Equal(
            ["+2,300", "+1,150", "+230", "+50"],
            Enumerable.Range(0, 4).Select(i => Root.Need($"Grid: XP {i}").Need<UITextBlock>("TextBlock: Prompt").Text));

        game.Driver.Tap("Grid: XP 0/Button: Card");
        game.Driver.Wait(0.3f);
        // The purchase may or may not ask for confirmation, and both ways go on from here.
        if (ModalPurchaseConfirmationDialog.IsShowing())
            game.Driver.Tap("Button: Purchase");
        game.WaitUntil(() => game.Profile.Gems == 1000 - 205, "the purchase");
        game.Driver.Wait(0.4f);
        // The gems are gone but the level has not risen yet, as the bar fills first.
        Assert.Equal(level, game.Profile.GetHeroXPLevel());
        game.WaitUntil(() => game.Profile.GetHeroXPLevel() > level, "the level-up");
        // At the moment the profile rises, the screen still shows a full bar with the old level.
        Assert.Equal((1, $"{level}"), (Root.Need<UIImage>("Image: XP").FillAmount, Text("Level")));

        game.Run("wait for \"Button: Continue\"\nback\nwait 2");
        Assert.Equal($"{game.Profile.GetHeroXPLevel()}", Text("Level"));
        Assert.Equal(experience + 2300, SocialLeaderboards.GetTotalXP());

        // Scrolls down again, since the celebration has come in between.
        game.Run(ToTheEnd);
        game.Driver.Tap("Grid: XP 3/UI Purchase Button");
        game.Run("tap \"Close\"\nwait 3");
        // The clip's 50 comes on top of the bought 2300.
        Assert.Equal(experience + 2350, SocialLeaderboards.GetTotalXP());
        // Input must be switched on again after the clip, or the player would be stuck.
        Assert.True(UIManager.Instance.ProcessControlEvents);

        // Waits at home long enough for a late change of screen to show.
        game.Run("back\nwait 3"); // nor does the level-up lead to the skills later
        Assert.Equal(MenuModes.MainMenu, MenuController.GetMode());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_free_experience_keeps_its_place_when_a_new_level_makes_the_other_offers_larger()
    {
        using var game = PlayedGame.Start();
        game.EnterOptions();
        // A function and not a list, so that the texts are read afresh before and after the new
        // level.
        string[] Offers() =>
            [.. Enumerable.Range(0, 4).Select(i => Root.Need($"Grid: XP {i}").Need<UITextBlock>("TextBlock: Prompt").Text)];
        game.Run(ToTheEnd);
        Assert.Equal(["+50", "+30", "+15", "+3"], Offers());

        game.Driver.Tap("Grid: XP 0/UI Purchase Button");
        game.Run("tap \"Close\"\nwait for \"Button: Continue\"\nback\nwait 1");
        // The free 50 stays first although 100 is now the largest. Sorting anew by size would put
        // it second, under the player's finger.
        Assert.Equal(["+50", "+100", "+50", "+10"], Offers());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_cartel_and_the_muted_captains_are_a_tap_away()
    {
        using var game = Open(player => Dravon.Server.CartelMembership.Enter(player, "cartel0"), pictures: true);
        game.Driver.Screenshot("options-cartel.png");
        Assert.Equal(game.Profile.CartelData!.Name!.Text, Root.Need<UISystemText>("SystemText: Cartel Name").Text);

        game.Driver.Tap("Button: Menu");
        game.WaitUntil(() => MenuController.GetMode() == MenuController.MenuModes.Cartel, "the cartel's screen");
        // Mutes somebody directly, so that the list has a row whose toggle can be awaited.
        ChatGlobalMessagePool.Instance.MutePlayer("somebody", "Gull");
        game.Run("wait 2\nback\ntap \"Button: Tab Settings\"\ntap \"Button: ChatMutes\"\nwait for \"Button: Toggle\"");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Switches_are_heard_at_once_and_hold_after_a_restart()
    {
        using var game = Open(pictures: true);
        // Reads the mixer's groups and not the buttons, so it tells what is really heard: music
        // first, then effects.
        static (bool, bool) Heard() =>
            (Audio.Group("Group_Music").VolumeProperty > 0, Audio.Group("Group_SfxALL").VolumeProperty > 0);

        // Two quick taps must count as one. If both counted, music would be on again and the next
        // check would find (true, true).
        game.Run("tap \"Button: Tab Settings\"\ntap \"Button: Music\"\ntap \"Button: Music\""); // a double click
        game.Run("wait 0.5\nscreenshot options-settings.png");
        Assert.Equal((false, true), Heard());
        game.Run("tap \"Button: SFX\"\ntap \"Button: LeftHanded\"\ntap \"Button: Hints\"");
        Assert.Equal((false, false), Heard());

        game.Restart();
        Assert.Equal((false, false), Heard());
        Assert.Equal((true, false), (MissionManager.Instance.LeftHandOn, MissionManager.Instance.Hints));
        game.OpenShop();
        // The left-handed layout moves the shop's close button to the first column.
        Assert.Equal(0, ModalShopDialog.FetchDialog()!.Host.Need<UIButton>("Button: Close").Column);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_language_holds_only_once_the_player_agrees()
    {
        using var game = Open(pictures: true);
        // One step back from English, the first language, wraps round to the last.
        game.Run("tap \"Button: Tab Settings\"\ntap \"Button: Previous Language\"");
        Assert.Equal("日本語", Root.Need<UISystemText>("SystemText: Language").Text);
        // Asks for the change and declines it with Action2, after which the shown language must
        // return to English.
        game.Run("tap \"Button: Language\"\nwait 0.5\ntap \"Button: Action2\"\nwait 0.5");
        Assert.Equal("English", Root.Need<UISystemText>("SystemText: Language").Text);
        // Leaving with a language chosen but not agreed to asks as well, and declining must keep
        // English.
        game.Run("tap \"Button: Previous Language\"\nback\nwait 0.5\ntap \"Button: Action2\"\nwait for \"Button: Squad\"");
        Assert.Equal("English", LanguageManager.GameLanguage);

        // Each round goes one language on from where the last one ended, so this list must follow
        // the order of the game's languages.
        foreach (var language in (string[])["German", "Russian", "Japanese"])
        {
            game.EnterOptions("Settings");
            game.Run("tap \"Button: Next Language\"\ntap \"Button: Close\"\nwait 0.5\ntap \"Button: Action\"");
            // Waits for the screens to vanish first; otherwise the next wait could be met by the
            // home screen of the game that is about to restart.
            game.WaitUntil(() => !MenuController.IsOnAScreen, "the restart");
            game.Run("wait for \"Button: Squad\"");
            game.WaitForFrontEnd();
            game.EnterOptions();
            game.Run($"screenshot options-{language}.png\ntap \"Button: Tab Help\"\nwait 0.3");
            game.Run($"screenshot options-help-{language}.png\nback\nwait for \"Button: Squad\"");
            Assert.Equal(language, LanguageManager.GameLanguage);
            Assert.NotEqual("Help", TextManager.Msg("OPTIONS_Tab_Help"));
        }

        Assert.Empty(game.Problems);
    }

    [Fact]
    public void No_screen_keeps_a_text_of_the_language_before()
    {
        using var game = PlayedGame.Start(ChatSteps.Member);
        // A copy, because the messages are those of the new language after the change.
        var english = new Dictionary<string, string>(TextManager.LocalisedMessages!);
        var before = ReadTheScreens(game);

        game.EnterOptions("Settings");
        game.Run("tap \"Button: Previous Language\"\ntap \"Button: Close\"\nwait 0.5\ntap \"Button: Action\"");
        game.WaitUntil(() => !MenuController.IsOnAScreen, "the restart");
        game.WaitForScreen(MenuModes.MainMenu);

        // Texts that also occur in the new language are left out, since seeing one would not show
        // which language it came from.
        var translated = english.Values.Except(TextManager.LocalisedMessages!.Values).ToList();
        // Makes sure that enough of these texts were seen in English; without them the empty
        // result below would prove nothing.
        Assert.True(before.Intersect(translated).Count() > 50);
        Assert.Empty(ReadTheScreens(game).Intersect(translated));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Help_opens_the_pages_that_the_server_has_in_each_language_and_hides_links_that_lead_nowhere()
    {
        using var game = Open(pictures: true);
        game.Run("tap \"Button: Tab Help\"\nwait 0.3\nscreenshot options-help.png");
        Assert.DoesNotContain(["Button: Forum", "Button: ReportIssue", "Button: Tab Social"], game.Driver.Sees);
        foreach (var (language, info) in LanguageManager.LanguageDic.Reverse()) // ends with the one it began with
        {
            // Set directly and without a restart, so the links must follow the language at the
            // moment of the tap.
            LanguageManager.SetLanguage(language);
            foreach (var link in (string[])["FAQ", "Updates", "PrivacyPolicy", "TermsOfService"])
            {
                game.Driver.Tap($"Button: {link}");
                // Fetches the page that the tap would have opened, so a dead link or one in the
                // wrong language fails.
                using var page = WebCall.Get(Window.OpenedLink!);
                game.WaitUntil(() => page.Done, link);
                Assert.Contains($"<html lang=\"{info.LanguageCode}\">", page.Text);
            }
        }

        (Tunables.OptionsURL_YouTube, Tunables.OptionsHAS_VisibilityMask) = ("https://example.org/videos", 5);
        // One placeholder stands here twice, to check that each occurrence is filled in and not
        // just the first.
        Tunables.OptionsURL_ZenDeskReport = "https://example.org/?p=<PLATFORM>&h=<HASH>&again=<HASH>";
        game.Run("tap \"Button: Legal\"\nwait 1.5\nscreenshot options-legal.png");
        Assert.Contains("Clipper2", SceneObject.Named("TextBlock: Android")!.Get<UITextBlock>()!.Text);
        game.Run("back\ntap \"Button: Tab Social\"\ntap \"Button: YouTube\"");
        Assert.Equal(Tunables.OptionsURL_YouTube, Window.OpenedLink);
        game.Run("tap \"Button: Tab Help\"\ntap \"Button: ReportIssue\"\nscreenshot options-help-more.png");
        Assert.Equal("https://example.org/?p=Android&h=2614164937&again=2614164937", Window.OpenedLink);
        // This link was there before, so its absence shows that the changed mask is applied to the
        // help tab.
        Assert.False(game.Driver.Sees("Button: Updates"));
        game.Run("back\nwait for \"Button: Squad\"");
        Assert.Empty(game.Problems);
    }

    /// <summary>From home through the main screens and back.</summary>
    static HashSet<string> ReadTheScreens(PlayedGame game)
    {
        HashSet<string> texts = [];
        // Each door must be within reach of the screen the one before leads to, so the order
        // counts. A back closes what was opened last.
        string[] doors =
        [
            "Button: Squad", "Button: Gacha", "Button: Map", "Button: Leaderboards", "Button: Home", "Button:Build",
            "back", "Building:HQ", "back", "Button: Chat", "Button: Tab Cartel", "back",
        ];
        foreach (var door in doors)
        {
            game.Run(door == "back" ? door : $"tap \"{door}\"");
            Read();
        }

        game.OpenShop();
        Read();
        game.Run("back\nwait 1");
        game.EnterOptions();
        Read();
        game.Driver.Back();
        game.WaitForScreen(MenuModes.MainMenu);
        return texts;

        void Read()
        {
            // Gives the screen time to finish its transition, as only texts visible at this moment
            // are collected.
            game.Driver.Wait(1.5f);
            texts.UnionWith(SceneObject.All<UITextBlock>(inactive: false)
                .Where(block => block.GetIsVisibleInHierarchy()).Select(block => block.ConvertedText));
        }
    }
}
