using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Arming, reloading and boosting, with nothing but the mouse.</summary>
public sealed class ArmingTests
{
    const string Oil = Commodities.Oil, Empty = AttributeCardDefinition.EmptySlot;
    const string Red = "attributeTurRed", Blue = "attributeTurBlue", Crab = "attributeHQMechCrab";

    [Fact]
    public void The_town_hut_gets_two_guns_and_a_mech_for_the_prices_shown_and_keeps_them()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            player.Grant([$"{Red}_1", $"{Blue}_1", $"{Crab}_1"]);
        }, pictures: true);
        var oil = game.Player.Commodity(Oil);

        Select(game, "buildingHQ", "Button:HQDefence");
        game.Run("screenshot defence-hq-empty.png");
        oil -= Equip(game, "Button: Turret0", Red, "defence-confirm.png") + Equip(game, slot: null, Blue)
            + Equip(game, "Button: HQ", Crab, "defence-confirm-mech.png");
        game.Run("screenshot defence-hq-armed.png");

        // What stands there already cannot be bought again.
        Equip(game, "Button: HQ", Crab, "defence-confirm-again.png");
        game.Run("back\nwait 0.6\ntap \"Button: Close\"\nwait 1.5\nscreenshot defence-home.png");
        AssertArmed();
        game.Restart();
        game.Run("wait 2");
        AssertArmed();
        Assert.Empty(game.Problems);

        void AssertArmed()
        {
            var hut = game.Building("buildingHQ");
            var standing = LevelBuilder.Instance.GetGridCell(hut)!.BuildingObj!;
            Assert.Equal([Red, Blue, Crab], hut.AssignedFIDs!.Where(id => id != Empty).Select(FriendlyIDs.Base));
            Assert.Equal(2, standing.AllBelow<TurretController>(inactive: false).Length);
            Assert.Single(standing.AllBelow<UIMechController>(inactive: false));
            Assert.Equal(oil, game.Player.Commodity(Oil));
        }
    }

    [Fact]
    public void The_town_hut_has_room_for_a_gun_until_there_are_as_many_as_it_may_have()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Veteran);
        var places = MissionManager.GetIslandCards()!.CountAvailableHQTurretSlots();
        string[] guns = [.. Enumerable.Repeat($"{Red}_1", places)];
        bool HasRoom(params string[] loaded)
        {
            game.Edit(player =>
            {
                var hut = player.Cards.First(card => card.FID.HasPrefix("buildingHQ"));
                (hut.AF, hut.AA) = (loaded, Array.ConvertAll(loaded, _ => 100));
            });
            return Advice(game, "buildingHQ") == "BUILDMESSAGE_HQMissingTurret";
        }

        Assert.True(HasRoom([.. guns[1..], $"{Crab}_1"]));
        Assert.False(HasRoom([Empty, .. guns]));
    }

    [Fact]
    public void A_tap_on_advice_selects_the_building_that_it_is_about()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Veteran);
        game.Run("""
            wait 3
            tap "Grid:Message"
            """);
        Assert.NotNull(ResourceItem.AdviceFor(UIGame.SelectedCard!, MissionManager.GetIslandCards()!));
    }

    [Fact]
    public void A_tap_on_a_sign_also_means_its_building_while_the_one_behind_the_sign_is_selected()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Admiral, options: PlayedGame.Sized(1280, 720));
        game.Run("wait 4");
        var view = UIGame.Instance;
        var pixel = (from y in Enumerable.Range(25, 125)
                     from x in Enumerable.Range(0, Window.Width / 4)
                     select new Vector2(x, y) * 4)
            .First(pixel => view.IsOpenAt(pixel) && Named(view.TappedCell(pixel), "buildingHQ")
                && Named(view.ScreenPointToGridCell(pixel), "buildingGunLobber"));

        Assert.True(view.ShowSelection(view.ScreenPointToGridCell(pixel)!));
        game.Run("wait 1");
        game.Driver.TapAt(pixel);
        game.Run("wait 0.5");
        Assert.StartsWith("buildingHQ", UIGame.SelectedCard?.FID);

        static bool Named(GridCell? cell, string building) =>
            cell != null && UIGame.GetBuildingCardFromLocation(cell.Location)?.FID.HasPrefix(building) == true;
    }

    [Fact]
    public void The_town_huts_defences_open_again_after_a_raid_began_while_they_were_being_filled()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Veteran);
        Select(game, "buildingHQ", null);
        (GameLoop.EvensSteps, Packaged.LoadBudget) = (true, 0); // each part gets a step of its own
        ModalHQDefenceDialog.InvokeAsync();
        game.WaitUntil(() => Choices().Length > 0, "the choices");
        var dialog = ModalBuildingDefenceDialogBase.ActiveDialog()!;
        Assert.False(dialog.IsOpen);

        ModalDialogBase.CloseAllForExit();
        game.Run("wait 1");
        Assert.False(dialog.Showing);

        Select(game, "buildingHQ", "Button:HQDefence");
        game.WaitUntil(() => dialog.IsOpen, "the dialog");
        Assert.Equal(Choices().Distinct(), Choices());
        Assert.Empty(game.Problems);

        static string[] Choices() =>
            [.. SceneObject.All<UIHQDefencePanel>().Select(panel => panel.Host.Name).Where(name => name.HasPrefix("Choice:"))];
    }

    [Fact]
    public void A_young_town_hut_takes_one_gun_and_shows_none_that_the_server_refused()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.Holds(Oil, 0).Holds(Commodities.Gem, 50);
        }, pictures: true);
        Select(game, "buildingHQ", "Button:HQDefence");
        game.Run("tap \"Button: Turret1\"\nwait 0.3\nscreenshot defence-hq-young.png");
        Assert.Equal(
            "Town Hut level 5",
            HomeScreen.Find<UIHQDefencePanel>("UIRoot:HQDefenceDialog", "Button: Turret1").TextState2.Alive?.Text);

        // The client believes in a gun of which the server knows nothing.
        var choice = SceneObject.Named($"Choice:{Red}")!.Get<UIHQDefencePanel>()!;
        ModalHQDefenceDialog.FetchDialog()!.OnPanelClick(choice);
        game.Run("wait 0.6\ntap \"Button:Confirm\"\nwait 1");
        Assert.Equal(Empty, HomeScreen.Find<UIHQDefencePanel>("UIRoot:HQDefenceDialog", "Button: Turret0").AttributeFID);

        game.Run($"tap \"Choice:{Blue}\"\nwait 0.6\ntap \"Button:Confirm\"\nwait 0.6\nscreenshot defence-shortfall.png");
        game.Run("tap \"Button: Purchase\"\nwait 1.5");
        Assert.Equal([$"{Blue}_1", Empty, Empty, Empty, Empty], game.Building("buildingHQ").AssignedFIDs!);
        Assert.True(game.Player.Commodity(Commodities.Gem) < 50);
    }

    [Fact]
    public void A_mech_whose_research_ends_while_the_defences_are_open_is_not_paid_for_again()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            player.Grant([$"{Blue}_1", $"{Crab}_1"]);
            var hut = player.Cards.First(card => card.FID.HasPrefix("buildingHQ"));
            (hut.AssignedFIDs, hut.AssignedAmmos) = ([Empty, Empty, Empty, Empty, $"{Crab}_1"], [0, 0, 0, 0, 100]);
            player.StartUpgrade(player.FindByFID($"{Crab}_1")!, TimeSpan.FromMinutes(10));
        });
        Select(game, "buildingHQ", "Button:HQDefence");
        game.Run("tap \"Button: HQ\"\nskip 11m\nwait 1");
        var oil = game.Player.Commodity(Oil);
        Assert.True(game.Driver.Sees($"Choice:{Crab}")); // its place is still the chosen one

        var price = Equip(game, "Button: Turret0", Blue);

        Assert.Equal(oil - price, game.Player.Commodity(Oil));
        Assert.Contains($"{Crab}_2", game.Building("buildingHQ").AssignedFIDs!);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Going_raiding_for_the_price_leaves_no_dialog_open()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Holds(Oil, 0);
        });
        Select(game, "buildingHQ", "Button:HQDefence");
        Equip(game, "Button: Turret0", Blue);
        game.Run("tap \"Button: Raid Gold\"");
        game.WaitForScreen(MenuModes.Archipelago);

        Assert.False(ModalHQDefenceDialog.FetchDialog()!.Showing || UIDefenceConfirmDialog.IsShowing());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_town_huts_guns_fire_and_its_mech_comes_out_in_a_test_attack()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Grant([$"{Red}_1", $"{Crab}_1", "attributeHQTurrets_1"]);
            foreach (var card in player.Cards.Where(card => card.FID.HasPrefix("buildingGu")).ToList())
                player.Remove(card);
        }, pictures: true);
        Select(game, "buildingHQ", "Button:HQDefence");
        Equip(game, "Button: Turret0", Red);
        Equip(game, "Button: Turret1", Blue);
        Equip(game, "Button: HQ", Crab);
        game.Run("back\nwait 0.6\nback\nwait 0.6");

        game.StartMission("pvpBaseTest");
        var (squad, watched, fired) = (new FairPlayer(), new HashSet<WeaponProjectile>(), new HashSet<WeaponProjectile>());
        Assert.Empty(SceneObject.All<UIMechController>(inactive: false));
        Fight(() => fired.Count == 2, "both guns' fire");
        game.Driver.Screenshot("defence-raid-guns.png");
        Fight(() => SceneObject.Named("mech_crab(Clone)") != null, "the mech");
        game.Run("wait 5\nscreenshot defence-raid-mech.png");
        Assert.Empty(game.Problems);

        void Fight(Func<bool> until, string what) => game.WaitUntil(
            () =>
            {
                squad.Step();
                foreach (var weapon in SceneObject.All<TurretController>().SelectMany(gun => gun.Host.AllBelow<WeaponProjectile>()))
                {
                    if (watched.Add(weapon))
                        weapon.OnFireEvent += (_, _) => fired.Add(weapon);
                }

                return until();
            },
            what,
            seconds: 200);
    }

    [Fact]
    public void One_gun_is_reloaded_then_all_others_each_for_what_it_lacks()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            foreach (var (place, gun) in player.Cards.Where(card => card.FID.HasPrefix("buildingGun")).Index())
                gun.AA = [place == 0 ? 40 : 0];
        }, pictures: true);
        var oil = game.Player.Commodity(Oil);
        var first = MissionManager.GetIslandCards()!.Card(game.Building("buildingGun").IID)!;
        var load = DefenceChoice.Definition(first.AssignedAttribute())!.GetAmmoCosts()[0].Amount;

        Select(game, "buildingGun", "Button:Rearm");
        game.Run("screenshot defence-reload.png");
        Assert.Equal(
            TextManager.Msg("CONTEXTPANEL_Level", game.Player.Building(UIGame.SelectedCard)!.Level),
            SceneObject.Named("UIRoot:BuildingDefenceDialog")!.Need<UITextBlock>("TextBlock:Level").Text);
        var price = Price("UIRoot:BuildingDefenceDialog", "Button: Purchase");
        game.Run("tap \"Button: Purchase\"\nwait 1.5");
        Assert.Equal(((int)MathF.Round(0.6f * load), oil - price), (price, game.Player.Commodity(Oil)));

        game.Run("tap \"Button:Rearm\"\nwait 0.8\ntap \"Button: Purchase\"\nwait 0.5\nscreenshot defence-full.png\nback\nwait 0.6");
        game.Run("tap \"Button:RearmAll\"\nwait 0.6\nscreenshot defence-reload-all.png");
        price += SceneObject.Named("DialogRearmAll")!.Below<UICommodityAmount>()!.Commodity.Amount;
        game.Run("tap \"Button:Rearm\"\nwait 1");
        game.WaitUntil(() => !game.Building("buildingGun").CanReArmAll(), "the last gun");

        Assert.Equal(oil - price, game.Player.Commodity(Oil));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Oil_that_is_lacking_to_reload_all_guns_is_paid_in_gems()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            foreach (var gun in player.Holds(Oil, 100).Cards.Where(card => card.FID.HasPrefix("buildingGun")))
                gun.AA = [0];
        });
        var gems = game.Player.Commodity(Commodities.Gem);
        Select(game, "buildingGun", "Button:RearmAll");
        game.Run("tap \"Button:Rearm\"\nwait 0.8");
        var price = Price(ModalPurchaseResourceDialog.FetchDialog()!.Host.Name, "Button: Purchase");
        game.Driver.Tap("Button: Purchase");
        game.WaitUntil(() => !game.Building("buildingGun").CanReArmAll(), "the last gun");

        Assert.Equal(gems - price, game.Player.Commodity(Commodities.Gem));
    }

    [Fact]
    public void Nothing_is_paid_in_gems_unasked_when_raiders_empty_the_guns_before_they_are_reloaded()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            player.Holds(Oil, 700).Cards.First(card => card.FID.HasPrefix("buildingGun")).AA = [90];
        });
        Select(game, "buildingGun", "Button:RearmAll");
        game.Edit(player => player.Cards.Where(card => card.FID.HasPrefix("buildingGun")).ToList().ForEach(gun => gun.AA = [0]));
        game.Run("wait 0.2\ntap \"Button:Rearm\"\nwait 1");

        Assert.True(ModalPurchaseResourceDialog.FetchDialog()!.IsOpen);
        Assert.Equal(700, game.Player.Commodity(Oil));
    }

    [Fact]
    public void A_vehicle_whose_research_ends_while_the_garage_is_open_can_replace_the_one_that_is_named()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            player.Owns("buildingBunkerVcle_2", instead: "buildingBootCamp_8")
                .Owns("attributeVehTank_0", upgradeLeft: TimeSpan.FromMinutes(2)).Grant(["attributeVehBuggy_1"]);
            var garage = player.FindByFID("buildingBunkerVcle_2")!;
            (garage.AF, garage.AA) = (["attributeVehBuggy_1"], [BuildingAmmo.Full]);
        });
        Select(game, "buildingBunkerVcle", "Button:Rearm");
        game.Run("skip 3m\nwait 1\ntap \"Choice:attributeVehTank\"\nwait 0.5");
        Assert.Equal("This replaces: Dune Buggy.", ModalBuildingDefenceDialog.FetchDialog()!.TextBlockAlert.Text);

        game.Run("tap \"Button: Purchase\"\nwait 1.5");
        Assert.Equal("attributeVehTank_1", game.Building("buildingBunkerVcle").GetAssignedVehicleAttribute());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Each_garage_and_its_research_tell_how_long_its_own_machine_lasts_there()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            player.Owns("buildingWarFactory_8", instead: "buildingGuardKiln_8");
            foreach (var (level, machine) in (ReadOnlySpan<(int, string)>)[(2, "attributeVehBuggy_1"), (7, "attributeVehTank_5")])
            {
                var garage = player.Cards.First(card => card.FID.HasPrefix("buildingGuard"));
                (garage.FID, garage.AF, garage.AA) = ($"buildingBunkerVcle_{level}", [machine], [BuildingAmmo.Full]);
            }

            player.Grant(["attributeVehBuggy_1", "attributeVehTank_5"]);
        });

        foreach (var garage in (string[])["buildingBunkerVcle_2", "buildingBunkerVcle_7"])
        {
            var promised = $"{new IslandCards(assetLOD: 1).CalculateBuildingHP(game.Building(garage)).Value:N0}";
            Select(game, "buildingWarFactory", "Button:Research");
            game.Run($"tap \"Troop: {FriendlyIDs.Base(game.Building(garage).GetAssignedVehicleAttribute()!)}\"\nwait 1");
            Assert.Contains(
                ModalUpgradeDialogBase.FetchDialog()!.Host.AllBelow<UITextBlock>(), text => text.Text.HasPrefix(promised));
            game.Run("back\nwait 0.6\nback\nwait 0.6");
            Select(game, garage, "Button:Info");
            Assert.Equal(promised, HomeScreen.Find<UITextBlock>("DialogInfo", "TextBlock:Value").Text);
            game.Run("back\nwait 0.6");
            Select(game, garage, "Button:Rearm");
            Assert.Contains(
                SceneObject.Named("UIRoot:BuildingDefenceDialog")!.AllBelow<UITextBlock>(), text => text.Text == promised);
            game.Run("back\nwait 0.6");
        }
    }

    [Fact]
    public void A_new_garage_gets_a_vehicle_and_a_spent_minefield_its_mines()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            player.Owns("buildingBunkerVcle_2", instead: "buildingBootCamp_8").Grant(["attributeVehBuggy_1"]);
            player.Cards.First(card => card.FID.HasPrefix("buildingMinefield")).AA = [0];
        }, pictures: true);
        var oil = game.Player.Commodity(Oil);
        Assert.Equal("BUILDMESSAGE_VehicleBunkerUnarmed", Advice(game, "buildingBunkerVcle"));

        Select(game, "buildingBunkerVcle", "Button:Rearm");
        game.Run("screenshot defence-garage.png");
        oil -= Price("UIRoot:BuildingDefenceDialog", "Button: Purchase");
        game.Run("tap \"Button: Purchase\"\nwait 1.5\ntap \"Button:Info\"\nwait 1\nscreenshot defence-garage-info.png\nback\nwait 0.6");
        Assert.Equal("attributeVehBuggy_1", game.Building("buildingBunkerVcle").GetAssignedVehicleAttribute());
        Assert.Null(Advice(game, "buildingBunkerVcle"));

        Select(game, "buildingMinefield", null);
        UIRearmDialog.Show();
        game.Run("wait 0.6\nscreenshot defence-mines.png");
        oil -= Price("DialogRearm", "Button:Rearm");
        game.Run("tap \"Button:Rearm\"\nwait 1.5");

        Assert.True(game.Building("buildingMinefield").HasFullAmmo() && !UIRearmDialog.IsShowing());
        Assert.Equal(oil, game.Player.Commodity(Oil));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_booster_draws_another_boost_each_time_for_the_price_shown()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            player.Owns("buildingBoostGuard_4", instead: "buildingGuardWave_8").FindByFID("buildingBoostGuard_4")!.Buffs = [0];
        }, pictures: true);
        string Boost() => HomeScreen.Find<UITextBlock>("DialogBooster", "TextBlock: BoostDesc").Text;
        Select(game, "buildingBoost", "Button:Booster");
        var (goods, price) = SceneObject.Named("DialogBooster")!.Below<UICommodityAmount>()!.Commodity;

        for (var round = 0; round < 2; round++)
        {
            var (before, held) = (Boost(), game.Player.Commodity(goods));
            game.Run($"screenshot defence-booster-{round}.png\ntap \"UI Purchase Button\"\nwait 1");
            Assert.NotEqual(before, Boost());
            Assert.Equal(held - price, game.Player.Commodity(goods));
        }

        Assert.Equal("Boost: Health +1.8%", UIBoosterDialog.Describe(new("buffBoostHealth", 1.5f), efficiency: 1.2f));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_mech_is_edited_in_the_last_slot_wherever_the_card_has_it_and_replaces_the_old_one()
    {
        var slots = new DefenceSlots(new MetaCard { AF = [Red, Crab, Blue], AA = [99, 100] });
        Assert.Equal([Red, Blue, Empty, Empty, Crab], slots.Current);
        Assert.Equal([99, 0, 0, 0, 100], Enumerable.Range(0, DefenceSlots.MaxAttributeSlots).Select(slots.Ammo));
        Assert.False(slots.AttributeSlotsChanged());

        slots.AssignAttributeToSlot(2, "attributeHQMechHeron");
        Assert.Equal([Red, Blue, "attributeHQMechHeron", Empty, Empty], slots.Current);
    }

    static string? Advice(PlayedGame game, string building) =>
        ResourceItem.AdviceFor(game.Building(building), MissionManager.GetIslandCards()!);

    static void Select(PlayedGame game, string building, string? button)
    {
        game.Run("wait 1");
        var cell = LevelBuilder.Instance.GetGridCell(game.Building(building))!;
        Assert.True(UIGame.Instance.ShowSelection(cell));
        game.Run(button == null ? "wait 0.8" : $"wait 0.8\ntap \"{button}\"\nwait 1");
    }

    /// <param name="slot">Null for the one that is chosen already, which is the next empty one.</param>
    /// <returns>The price that was shown.</returns>
    static int Equip(PlayedGame game, string? slot, string attribute, string? picture = null)
    {
        if (slot != null)
            game.Run($"tap \"{slot}\"\nwait 0.3");
        game.Run($"tap \"Choice:{attribute}\"\nwait 0.6");
        if (picture != null)
            game.Driver.Screenshot(picture);
        var price = Price("DefenceConfirm", "Button:Confirm");
        game.Run("tap \"Button:Confirm\"\nwait 1.2");
        return price;
    }

    static int Price(string dialog, string button) =>
        int.Parse(HomeScreen.Find<UIButton>(dialog, button).Host.Need<UITextBlock>("TextBlock: Value").Text.Replace(",", ""));
}
