using Dravon.Server;
using Tab = Dravon.ChatWindow.ActiveTab;

namespace Dravon.Game.Tests;

/// <summary>A screen, dialog or panel, for a player who has something to see there.</summary>
/// <param name="Open">The way there from home.</param>
sealed partial record Page(string Name, Action<PlayerProfile> Player, Action<PlayedGame> Open)
{
    const string NextStep = "UI Purchase Button", ToSquad = "tap \"Button: Squad\"\nwait for \"Button: Level Up\"\nwait 1.5";

    static readonly string[] Trained = ["squad0001_1_5", "squad0002_5_25"];

    Page(string name, Action<PlayerProfile> player, string script)
        : this(name, player, game => game.Run(script))
    {
    }

    /// <summary>
    /// All that follows the player's cards and the hour, new pages too. Only boards, other cartels and offers of the day
    /// are missing: their content is the server's choice, and may differ the next time.
    /// </summary>
    public static IReadOnlyList<Page> All { get; } =
    [
        new("home", Captain, "wait 1"),
        new("headquarters", Captain, Select("buildingHQ")),
        new("headquarters' upgrade", Captain, Select("buildingHQ", "Button:Upgrade")),
        new("headquarters' defence", Veteran, Select("buildingHQ", "Button:HQDefence")),
        new("mine", Captain, Select("buildingGoldMine")),
        new("vault's figures", Captain, Select("buildingGoldVault", "Button:Info")),
        new("tank's upgrade", Captain, Select("buildingOilTank", "Button:Upgrade")),
        new("gun", Veteran, Select("buildingGun")),
        new("loading a gun", Armourer, Select("buildingGun", "Button:Rearm")),
        new("loading all guns", Armourer, Select("buildingGun", "Button:RearmAll")),
        new("booster", Armourer, Select("buildingBoost", "Button:Booster")),
        new("garage", Armourer, Select("buildingBunkerVcle", "Button:Rearm")),
        new("blocker", Warden, Select("buildingBlocker")),
        new("blocker's member", Warden, Select("buildingBlocker", "UI Small Squad Card")),
        new("guards", Veteran, Select("buildingBootCamp", "Button:Research")),
        new("machines", Engineer, Select("buildingWarFactory", "Button:Research")),
        new("building", Captain, "tap \"Button:Build\"\nwait 0.7\ntap \"Button:Economy\""),
        new("building defences", Novice, "tap \"Button:Build\"\nwait 0.7\ntap \"Button:Defence\""),
        new("builders", Captain, _ => UIBuildersDialog.Show(insufficientBuilders: false, null, null)),
        new("layouts", Captain, "tap \"Button:EditLayout\""),
        new("harbour", Sailor, game => game.LookAtHarbour()),
        new("cargo", Sailor, game =>
        {
            game.LookAtHarbour();
            game.Driver.Tap("Barge:Pvp:0");
        }),

        new("squad", Captain, ToSquad),
        new("boosts", Captain, $"{ToSquad}\ntap \"Button: Stats\""),
        new("squad's offers", Captain, $"{ToSquad}\ntap \"Button: Level Up\""),
        new("member", Trainer, game => Visit(game, Trained[0])),
        new("promotion", Trainer, game => Visit(game, Trained[0], NextStep)),
        new("ways", Trainer, game => Visit(game, Trained[1], NextStep)),
        new("top rank", Trainer, game => Visit(game, Trained[1], NextStep, "Button:Promote")),
        new("skills", Captain, game =>
        {
            game.EnterOptions();
            game.Driver.Tap("Button: Review");
        }),

        new("map", Captain, game => game.OnTheMap()),
        new("isle", Captain, game => game.OnTheMap().OpenPopup("isle01")),
        new("island", Captain, game => game.OnTheMap().Inspect("isle01")),
        new("held base", PreparedPlayers.Governor, game =>
        {
            game.OnTheMap();
            SceneObject.All<UIPlotRBase>().Single(plot => plot.GetUIRoot()!.Name == "Plot:rbaseGold1").OnRelease(null);
            game.WaitForScreen(MenuModes.RBaseEditor);
        }),
        new("battle log", Captain, game => game.TapAdd("Trophy")),
        new("shields", Captain, game => game.TapAdd("Shield")),

        new("shop", Captain, game => game.OpenShop()),
        new("packs", Captain, game => game.OpenPacks()),
        new("guests", Captain, "tap \"Button:VIPClub\""),
        new("profile", Captain, game => game.EnterOptions()),
        new("settings", Captain, game => game.EnterOptions("Settings")),
        new("inbox", Captain, game => game.OpenChat(Tab.Inbox)),
        new("gifts", Captain, game => game.OpenChat(Tab.Rewards)),
    ];

    /// <summary>One of each kind, all of which end within minutes.</summary>
    public static void StartTimers(PlayerProfile player)
    {
        foreach (var kind in (string[])["buildingGoldVault", "squad0003", "squad0009", "attributeTroop", "attributeVeh"])
        {
            if (player.Cards.FirstOrDefault(card => card.FID.HasPrefix(kind)) is { LevelUpTime: null } card)
                player.StartUpgrade(card, TimeSpan.FromMinutes(10));
        }
    }

    static void Captain(PlayerProfile player)
    {
        PreparedPlayers.Captain(player);
        Settle(player);
    }

    static void Veteran(PlayerProfile player)
    {
        PreparedPlayers.Veteran(player);
        Settle(player);
    }

    static void Novice(PlayerProfile player)
    {
        PreparedPlayers.LessonsDone(player);
        PreparedPlayers.FinishTutorial(player);
        Settle(player);
    }

    /// <summary>Nobody disturbs them but the table of what may happen.</summary>
    static void Settle(PlayerProfile player)
    {
        player.Seed(1);
        player.Owns("attributeTroopRunner_2");
        player.Troops.ShieldUntil = new ServerTime(player.Now.AddDays(90));
        Inbox.Of(player).Welcome(player);
    }

    static void Armourer(PlayerProfile player)
    {
        Veteran(player);
        player.Grant(["attributeTurRed_1", "attributeTurBlue_1"]);
        player.Owns("buildingBunkerVcle_2", instead: "buildingBootCamp_8").Grant(["attributeVehBuggy_1"]);
        player.Owns("buildingBoostGuard_4", instead: "buildingGuardWave_8").FindByFID("buildingBoostGuard_4")!.Buffs = [0];
        foreach (var (place, gun) in player.Cards.Where(card => card.FID.HasPrefix("buildingGun")).Index())
            gun.AA = [place == 0 ? 40 : 0];
    }

    static void Engineer(PlayerProfile player)
    {
        PreparedPlayers.FinishTutorial(player);
        HomeScreen.Build(player.Holds(Commodities.Elixir, 5000), "buildingWarFactory_2", 8, 11);
        player.Owns("attributeVehBuggy_1").Owns("attributeHQMechCrab_0");
    }

    static void Warden(PlayerProfile player)
    {
        PreparedPlayers.FinishTutorial(player);
        HomeScreen.Build(player, "buildingBlocker_1", 8, 11);
        player.Owns("squad0005_1_1").Owns("squad0006_1_1");
    }

    static void Sailor(PlayerProfile player)
    {
        Captain(player);
        RivalSteps.AddBarge(player, "2_0", 0, "commodityGold:13000", "squad0014_1_1");
        RivalSteps.AddBarge(player, "0_0", 3, "commodityGold:900").LevelUpTime = new(player.Now.AddMinutes(2));
    }

    static void Trainer(PlayerProfile player)
    {
        Captain(player);
        player.Holds("commodityMedalBlue", 10_000).Holds("commodityMedalRed", 10_000);
        foreach (var step in Trained)
            SquadCardDefinition.GetOwnedCard(step, player.Context)!.FID = step;
    }

    static Action<PlayedGame> Select(string building, string? button = null) => game =>
    {
        var card = game.Building(building);
        UIGame.Instance.ShowSelection(LevelBuilder.Instance.GetGridCell(card)!);
        game.Run(button == null ? "wait 1" : $"wait 0.8\ntap \"{button}\"");
    };

    static void Visit(PlayedGame game, string member, params string[] buttons)
    {
        MenuMode_SquadMember.SquadCardList = [SquadCardDefinition.GetOwnedCard(member, game.Player)!.IID];
        MenuMode_SquadMember.CurrSquadIdx = 0;
        MenuController.TransitionToMode(MenuModes.SquadMember);
        game.WaitForScreen(MenuModes.SquadMember);
        game.Run(string.Concat(buttons.Select(button => $"wait 1\ntap \"{button}\"\n")));
    }
}
