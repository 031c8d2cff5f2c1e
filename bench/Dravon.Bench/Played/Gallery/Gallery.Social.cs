using Dravon.Game.Tests;
using Dravon.Server;
using static Dravon.Game.Tests.BoardSteps;
using Source = Dravon.Server.PlayerProfile.Source;
using Tab = Dravon.ChatWindow.ActiveTab;

namespace Dravon.Bench;

// Ranks, events, options, chat and cartels.
sealed partial class Gallery
{
    void Ranks()
    {
        Play(Shielded);
        game.OpenRanks();
        Show("league");
        game.Open("Top Players");
        Show("players");
        game.FindOwnRow(Element("Grid: Page Top Players"));
        Show("own row");
        Show("by experience", """tap "Button: Sort Next" """);
        game.Tap(Element("Grid: Page Top Players").BoardRows()[0].Need<UIButton>("Button: Menu"));
        Show("menu", after: 0.4f);
        Back();
        game.Open("Top Cartels");
        Show("cartels");
        game.Open("Hall Of Fame");
        Show("hall of fame, empty");

        Play(Shielded);
        game.Edit(player => player.Give(Commodities.Trophy, 310));
        game.Driver.Wait(11);
        game.OpenRanks();
        Show("promoted");

        Play(WithTrophies(9000));
        var now = game.Profile.GetServerTime();
        game.Restart(Leaderboards.SeasonEnd(now) - now + TimeSpan.FromSeconds(30));
        game.OpenRanks();
        game.Open("Hall Of Fame");
        Show("hall of fame");
        Play(WithTrophies(20));
        game.OpenRanks();
        Show("no league");
    }

    void Events()
    {
        Play(Shielded);
        game.Edit(player =>
        {
            player.Give(Commodities.Oil, 50_000, Source.PvE);
            player.Give("commodityWinBattle", 5, Source.PvP);
        });
        OpenEvent();
        Show("solo");
        Show("solo's packs", """tap "Button: Tab Booster" """);
        if (game.Driver.Sees("Button: Tab Rules"))
            game.Open("Rules");
        Show("rules");
        game.Restart(TimeSpan.FromDays(3));
        OpenEvent();
        Show("over");
        game.Restart(TimeSpan.FromDays(1));
        OpenEvent();
        Show("not yet");
        Back();
        Show("next one");
    }

    void Wars()
    {
        Play(player =>
        {
            Shielded(player);
            CartelMembership.Enter(player, new("cartel60"));
        });
        foreach (var (name, days) in ((string, int)[])[("cartels' war", 9), ("match", 14), ("cartel's own", 14), ("captains' war", 20)])
        {
            game.Restart(TimeSpan.FromDays(days));
            OpenEvent();
            Show(name);
            if (!game.Driver.Sees("Button: Tab Leaderboard"))
                continue;

            game.Open("Leaderboard");
            Show($"{name}, standings");
        }
    }

    void OpenEvent()
    {
        game.WaitForScreen(MenuModes.MainMenu);
        game.Driver.Tap("Button: Quest Event");
        game.WaitForScreen(MenuModes.QuestEvent);
        game.Driver.Wait(1.5f);
    }

    void Options()
    {
        Play(player =>
        {
            Mabel(player);
            CartelMembership.Enter(player, "cartel0");
        });
        ChatGlobalMessagePool.Instance.MutePlayer("somebody", "Gull");
        game.EnterOptions();
        Show("profile");
        Show("name", """tap "Button: Rename" """, after: 0.3f);
        TextEntry.Current!.Text = "";
        game.Run("type \"Mabel\"\nwait 1");
        Show("account", """tap "Button: GameCenterGoogle" """);
        Show("achievements", "tap \"Button: Action\"\nwait 1\ntap \"Button:GP_Achievements\"", after: 5);
        Show("records", "back\nwait 1\ntap \"Button:GP_Leaderboards\"");
        Back();
        Show("profile's end", "drag 0.5 0.3 to 0.5 0.9");
        foreach (var tab in (string[])["Settings", "Social", "Help"])
        {
            if (game.Driver.Sees($"Button: Tab {tab}"))
                Show(tab.ToLowerInvariant(), $"tap \"Button: Tab {tab}\"");
        }

        Show("legal", """tap "Button: Legal" """, after: 1.5f);
        Back();
        Show("notices, asked", "tap \"Button: Tab Settings\"\ntap \"Button: Notifications\"", after: 0.5f);
        game.Driver.Tap(TextManager.Msg("NOTIFDIALOG_AskPerm_Btn2"));
        Show("notices", """wait for "Button: Toggle" """);
        Back();
        Show("muted", """tap "Button: ChatMutes" """);
        Back();
        Show("language", "tap \"Button: Next Language\"\nback");
    }

    void Chat()
    {
        Play(ChatSteps.WithLinesOfAllKinds);
        foreach (var tab in (Tab[])[Tab.Cartel, Tab.Inbox, Tab.News, Tab.Rewards, Tab.Global])
        {
            game.OpenChat(tab);
            Show($"{tab}".ToLowerInvariant(), after: 0);
        }

        game.TapIn(game.ChatRows[0], "Button: Menu");
        Show("author's menu");
        Back();
        game.Driver.Wheel(-100, x: 0.1f);
        Show("notice");
    }

    void Cartel()
    {
        Play(CartelSteps.Loner);
        game.OpenChatAt("Cartel");
        Show("suggestions", after: 0);
        game.Driver.Tap($"Cartel: {CartelSteps.Rows("Cartel: ")[0]}");
        game.WaitForMembers(MenuModes.CartelView);
        Show("another");
        game.Driver.Tap("Button: Action");
        game.WaitForScreen(MenuModes.MainMenu);
        Show("joined", after: 2);
        Back();
        game.OpenOwnCartel();
        Show("own");
        Show("search", "tap \"Button: Tab Search\"\ntap \"Button: Do Search\"");
        Play(CartelSteps.Member);
        Show("guards, asked", "tap \"Building:HQ\"\ntap \"Button:RequestTroops\"");
        Back(2);
        game.OpenChatAt("Cartel");
        Show("guards, given", """tap "Button: Action" """);
    }

    void Founder()
    {
        Play(CartelSteps.Loner);
        game.OpenChatAt("Cartel");
        game.Driver.Tap("Button: Create");
        game.WaitForScreen(MenuModes.CartelUtils);
        Show("form");
        Show("emblems", "tap \"Button: Name\"\ntype \"The Gulls\"\ntap \"Button: Description\"\ntype \"We steal chips.\"\ntap \"Button: Icon\"");
        Show("form, filled", """tap "Button: Icon 7" """);
        game.Driver.Tap("Button: Create");
        game.WaitForScreen(MenuModes.MainMenu);
        game.Restart(away: TimeSpan.FromHours(1));
        game.OpenOwnCartel();
        Show("own");
        Show("settings", """tap "Button: Settings" """);
    }

    /// <summary>All fields, each with a text that has outgrown it.</summary>
    void Typing()
    {
        Play(CartelSteps.Member);
        game.EnterOptions();
        ShowField("name", "Button: Rename");
        Back();
        game.OpenChatAt("Cartel");
        ShowField("chat", "Button: Enter Message");
        Back();
        game.Run("tap \"Building:HQ\"\ntap \"Button:RequestTroops\"\nwait 1");
        ShowField("guards", "Button: Edit Text");

        Play(CartelSteps.Loner);
        game.OpenChatAt("Cartel");
        game.Driver.Tap("Button: Create");
        game.WaitForScreen(MenuModes.CartelUtils);
        ShowField("cartel's name", "Button: Name");
        ShowField("description", "Button: Description");
        Back();
        game.OpenChatAt("Cartel");
        ShowField("search", "Button: Edit Text");
    }

    void ShowField(string what, string button)
    {
        game.Driver.Tap(button);
        Input.SimulateText("Mabel Grabwick of the Seven Lost Islands, who never yet gave back a chip to any gull");
        Show(what, after: 0.3f);
        Back();
    }

    void Boss()
    {
        Play(player =>
        {
            PreparedPlayers.Explorer(player);
            player.Troops.ShieldUntil = new ServerTime(player.Now.AddDays(30));
            CartelMembership.Enter(player, "cartel40");
        });
        game.Restart(away: TimeSpan.FromDays(10));
        game.OnTheMap();
        game.OpenPopup("boss1");
        Show("popup", after: 3);
        game.Attack();
        Show("island");
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        game.WaitForFight();
        Show("fight", "press 0.5 0.2\nwait 1.5", after: 0);
    }

    void Messages()
    {
        Play(player =>
        {
            Mabel(player);
            player.Holds(Commodities.Gem, 0);
        });
        game.OpenPacks();
        Show("no gems", """tap "UI Purchase Button" """);
        Back(2);
        game.WaitForScreen(MenuModes.MainMenu);
        UIHelper.ShowServerWaitDialog(0);
        Show("wait");
        UIHelper.DismissServerWaitDialog();
    }

    void Errors()
    {
        Play(Mabel);
        MetaConstsManager.MetaConsts.ProcessConnectivity = true;
        game.StopServer();
        game.Pass(TimeSpan.FromSeconds(31));
        game.WaitUntil(() => Window.Asking, "the question");
        Show("no connection");

        Play(Mabel);
        game.Transport.SetMsgNonce(-5);
        game.Profile.RequestProfile(_ => ServerErrorHandler.ProcessServerError());
        game.WaitUntil(() => Window.Asking, "the error");
        Show("spoilt session");

        game.Restart(wait: false);
        game.StopServer();
        game.WaitUntil(() => Window.Asking, "the question");
        Show("no server");
    }
}
