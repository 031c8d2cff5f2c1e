/*
 * Plays the layout editor through taps, drags and waits in a running game, then checks the tray,
 * the island on show and the saved layouts. Most tests go through the same screens: Open starts a
 * prepared player and enters the choice of layouts, Edit opens one of them with its tools, Finish
 * confirms and returns to the choice, and Leave goes on to the main menu. Each helper taps buttons
 * of the screen the one before has left, so their order matters. Results are read from the game's
 * static managers and from the scene at the moment of asking, so a value to be compared later has
 * to be kept in a local first.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Plays the layout editor, and leaves its pictures in artifacts/pictures.</summary>
public sealed class LayoutEditorTests
{
    /// <summary>
    /// Looked up at each use; the caller must have a layout open in the editor, as null is not
    /// handled.
    /// </summary>
    static IslandCards Island => MapEditorManager.Instance.EditorIslandCards()!;

    /// <summary>
    /// A panel that is fading out is still in the scene though its last building has gone, so it is
    /// left out to keep the counts right.
    /// </summary>
    static UILayoutBuildPanel[] Tray => [.. SceneObject.All<UILayoutBuildPanel>(inactive: false).Where(panel => !panel.FadingOut)];

    /// <summary>
    /// Single throws when there is no minefield on show or when some are marked and others are not,
    /// so both true and false stand for every mine on the island.
    /// </summary>
    static bool MinesAreMarked => SceneObject.All<BuildingController>(inactive: false)
        .Where(building => building.BuildingCardFriendlyID!.HasPrefix("buildingMinefield"))
        .Select(patch => patch.Host.Need("Far").ActiveInHierarchy).Distinct().Single();

    /// <summary>
    /// Sorted by the text of the IID, so that two snapshots can be compared entry by entry whatever
    /// order the profile holds its cards in.
    /// </summary>
    static GridLocation[] HomePlaces => [.. ProfileManager.Instance.BuildingCards.OrderBy(card => $"{card.IID}").Select(card => card.Location)];

    [Fact]
    public void A_layout_is_cleared_refilled_from_the_tray_and_made_the_home_island()
    {
        using var game = Open(pictures: true);
        var before = HomePlaces;
        game.Driver.Screenshot("layouts-choice.png");
        Edit(game, "layout2");
        game.Driver.Screenshot("layouts-editing.png");
        Confirm(game, "Button: RemoveAll");
        game.Run("wait 2\nscreenshot layouts-cleared.png");

        var waiting = MapEditorManager.Instance.LayoutEditorRemovedBuildings().Count;
        // A panel can hold several cards, so the cards are added up, not the panels.
        Assert.Equal(waiting, Tray.Sum(panel => panel.CardIDs.Count));
        Assert.True(Tray.Length < waiting, "buildings of one kind share a panel");
        // Each drag must take exactly one building out of the tray. The count is checked within
        // the loop, so a drag that places nothing fails there and not at the end.
        for (; waiting > 0; waiting--)
        {
            DragFromTray(game, picture: waiting == 3);
            Assert.Equal(waiting - 1, MapEditorManager.Instance.LayoutEditorRemovedBuildings().Count);
        }

        Assert.Empty(Tray);
        Assert.True(game.Driver.Sees("TextBlock:Empty"));
        Finish(game);
        // Layout2 is saved but not active yet, so the home island must not have moved.
        Assert.Equal(before, HomePlaces);
        Assert.NotEqual(Picture("layout1"), Picture("layout2"));

        game.Run("tap \"Button:SetActiveLayout\"\nwait 0.3\nscreenshot layouts-activated.png");
        Leave(game);
        var after = HomePlaces;
        Assert.NotEqual(before, after);
        Assert.DoesNotContain(EnemyManager.Instance.EnemyList, guard => guard == null); // those of the islands shown before
        game.Driver.Screenshot("layouts-home.png");
        // Places and key are checked again after a restart, so they must have been saved and not
        // merely held in memory.
        game.Restart();
        Assert.Equal(after, HomePlaces);
        Assert.Equal("layout2", IslandManager.ProfileLayoutKey());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_pictures_of_the_layouts_come_up_together_with_their_panel()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.Driver.Tap("Button:EditLayout");
        game.WaitUntil(UISelectLayoutDialog.IsShowing, "the choice");

        var body = SceneObject.First<UISelectLayoutDialog>()!.Host.Need("Grid:Dialog");
        // Read at once, without a wait, while the panel is still fading in. A border or image that
        // is already more than half opaque would be ahead of its panel.
        Assert.All(body.AllBelow<UIBorder>(), border => Assert.InRange(border.VertexColour.A, 0, 0.5f));
        Assert.All(body.AllBelow<UIImage>(), image => Assert.InRange(image.VertexColour.A, 0, 0.5f));
    }

    [Fact]
    public void A_layout_gets_a_new_picture_also_when_only_two_buildings_have_changed_places()
    {
        using var game = Open(pictures: true);
        var before = Picture("layout3");
        Edit(game, "layout2");
        var (mine, gun) = (game.Building("buildingGoldMine"), game.Building("buildingGun"));
        // The two buildings trade squares. Their number and kinds stay the same, so only a check
        // that looks at places can tell that the old picture of layout3 no longer fits.
        Move(mine, to: gun);
        Move(gun, to: mine);
        Finish(game);

        // The layout that was edited is drawn in any case, its copy only if it looks different.
        game.Driver.Tap("Button:CopyLayout");
        Confirm(game, "Layout:layout3");
        game.Driver.WaitFor("Button:CopyLayout");
        Assert.NotEqual(before, Picture("layout3"));
        Assert.Empty(game.Problems);

        // Hands the request straight to the manager instead of dragging, so the target square is
        // exact. GridY goes in before GridX.
        static void Move(MetaCard card, MetaCard to) => LandscapingManager.Instance.AddRequest(
            new BuildMoveRequest(card.IID, to.GridY, to.GridX, card.GridA, Flags: 0, EditRBase: false));
    }

    [Fact]
    public void A_building_that_finds_no_place_is_in_sight_when_it_is_back_in_the_tray()
    {
        using var game = Open();
        Edit(game, "layout2");
        Confirm(game, "Button: RemoveAll");
        var hut = $"PanelLayoutBuild : {game.Building("buildingHQ").FID}";

        game.Run("wait 2\ndrag 0.2 0.12 to 0.6 0.78 in 0.5\nwait 1.5");

        // The building comes back as the last entry of a full tray, which may lie outside the
        // visible part; that is why its name alone is not enough and Sees is asked too.
        Assert.Equal(hut, Tray[^1].Host.Name);
        Assert.True(game.Driver.Sees(hut));
    }

    [Fact]
    public void A_wall_from_the_tray_is_seen_in_the_players_hand_though_nobody_mans_it_yet()
    {
        using var game = Open(also: player => HomeScreen.Build(player, "buildingWall_1", 8, 13));
        Edit(game, "layout2");
        game.Run("tap \"Building:Wall\"\nwait 0.8\ntap \"Button:Remove\"\nwait 1");
        Assert.Single(Tray);

        // The callback runs while the touch is still down, so the wall is in the hand and has not
        // been placed.
        DragFromTray(game, meanwhile: () =>
        {
            game.Driver.Wait(1);
            var held = SceneObject.All<BuildingRelocator>(inactive: false).Single();
            Assert.NotEmpty(held.Host.AllBelow<Renderer>(inactive: false));
        });
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_building_that_is_let_go_over_the_tray_is_back_in_it_and_ground_is_paved_only_where_one_stands()
    {
        using var game = Open();
        Edit(game, "layout2");
        var paved = PavedCells();
        game.Run("tap \"Building:SearchPlane\"\nwait 0.8\ntap \"Button:Remove\"\nwait 1");

        DragFromTray(game, meanwhile: () =>
        {
            // Taking the plane's building away uncovers three paved cells. The count must stay
            // three lower while the building is carried over the ground, and rise again only after
            // the second drag has put it down.
            Assert.Equal(paved - 3, PavedCells());
            // Moves the touch back down over the tray, so that the release in DragFromTray happens
            // there and not over the plot.
            game.Driver.Move(0.5f, 0.1f, seconds: 0.4f);
        });
        Assert.Single(Tray);
        Assert.Equal(paved - 3, PavedCells());
        DragFromTray(game);
        Assert.Empty(Tray);
        Assert.Equal(paved, PavedCells());
        Assert.Empty(game.Problems);

        // A cell counts only if the mesh it shows now is its paving mesh; having one assigned is
        // not enough. A top that is no longer alive gives null and is not counted.
        static int PavedCells() => SceneObject.All<GroundDetail>(inactive: false)
            .Count(cell => cell.Paving != null && cell.Top.Alive?.SharedMesh == cell.Paving);
    }

    [Fact]
    public void The_back_key_returns_a_building_from_the_players_hand_to_the_tray()
    {
        using var game = Open();
        Edit(game, "layout2");
        game.Run("tap \"Building:GoldVault\"\nwait 0.8\ntap \"Button:Remove\"\nwait 1");

        DragFromTray(game, meanwhile: () =>
        {
            Assert.Empty(Tray);
            game.Run("back\nwait 0.6");
            Assert.Single(Tray);
            // The key press is used up by returning the building, so no question about leaving the
            // editor may come up.
            Assert.False(UIRoot.IsModalActive());
        });

        // DragFromTray still releases the touch after the back key. That release has an empty hand
        // and must not take the building out of the tray again.
        Assert.Single(Tray);
        DragFromTray(game);
        Assert.Empty(Tray);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_theme_and_a_weather_are_tried_bought_and_kept()
    {
        using var game = Open(pictures: true);
        Edit(game, "layout1");
        // ICE is only tried, while DES and the night are bought; after the restart only what was
        // bought may be left.
        Choose("attributeThemeICE", "Button:Test");
        Assert.Equal("ICE", ThemeManager.Instance.CurrentTheme());
        game.Driver.Screenshot("layouts-tried.png");
        Choose("attributeThemeDES", "Button:PurchaseEquip");
        Choose("attributeWeatherNight", "Button:PurchaseEquip");
        Finish(game);
        game.Driver.Screenshot("layouts-themed.png");
        Leave(game);

        game.Restart();
        game.Run("wait 1\nscreenshot layouts-desert-night.png");
        Assert.Equal(("DES", "Night"), (ThemeManager.Instance.CurrentTheme(), ThemeManager.Instance.SelectedWeatherKey()));
        Assert.Empty(game.Problems);

        void Choose(string row, string name)
        {
            game.Run("tap \"Button: Theme\"\nwait 0.6");
            game.Tap(HomeScreen.Find<UIButton>($"Look:{row}", name));
            game.Run("wait 0.6");
            // Trying a look needs no purchase, so the dialog is answered only if it is up.
            if (ModalPurchaseConfirmationDialog.IsShowing())
                game.Run("tap \"Button: Purchase\"\nwait 0.6");
            WaitForTools(game);
        }
    }

    [Fact]
    public void An_unfinished_layout_is_saved_and_copied_but_never_becomes_the_home_island()
    {
        using var game = Open();
        var before = HomePlaces;
        Edit(game, "layout2");
        game.Run("tap \"Button: Erase\"\ntap \"Building:GoldVault\"\nwait 1");
        // The inner check wants one panel in the tray, the outer one a single card in that panel.
        Assert.Single(Assert.Single(Tray).CardIDs);
        Finish(game);

        Confirm(game, "Button:SetActiveLayout");
        game.Driver.Tap("Button:CopyLayout");
        Confirm(game, "Layout:layout1");
        Confirm(game, "Layout:layout3");
        game.Driver.WaitFor("Button:CopyLayout");
        // Layout1 is the active one and stays valid, so the copy onto it was not carried out.
        // Layout2 is unfinished, and layout3 has become so by taking its copy.
        Assert.Equal([true, false, false], IslandManager.IslandLayoutKeys().Select(IslandManager.ProfileLayoutValid));
        Assert.NotEqual(Look("layout1"), Look("layout3")); // or the copy would keep its old picture
        Leave(game);

        // Neither finishing nor the back key, after a visit that has saved, lets a half-built layout go live.
        Enter(game);
        Edit(game, "layout1");
        Confirm(game, "Button: RemoveAll");
        // Layout1 is active and now empty, so finishing must be refused and the tools stay. Finish
        // cannot be used here, as it waits for the choice to appear.
        Confirm(game, "Button: Finish");
        Assert.True(game.Driver.Sees("Button: Erase"));
        game.Run("back\nwait 1\nback\nwait 1"); // once to be asked, once to stay
        Assert.True(UILayoutBuildDialog.GetBuildDialog()!.IsUp);
        // This time the question is answered with its action button, which gives up the changes;
        // the last back key goes from the choice to the main menu.
        game.Run("back\nwait 1\ntap \"Button: Action\"\nwait for \"Button:CopyLayout\"\nwait 0.6\nback");
        game.WaitForScreen(MenuModes.MainMenu);
        Assert.True(IslandManager.ProfileLayoutValid("layout1"));
        Assert.Equal(before, HomePlaces);
        Assert.Equal("layout1", IslandManager.ProfileLayoutKey());
        Assert.Empty(game.Problems);

        // Built anew from the saved key at each call, so the hash belongs to the stored layout and
        // no picture is needed.
        static string Look(string key) => new IslandCards(key, null, null).LayoutHash(key);
    }

    [Fact]
    public void The_home_island_follows_the_active_layout_also_when_another_is_edited_last()
    {
        using var game = Open();
        var before = HomePlaces;
        Edit(game, "layout2");
        game.Run("tap \"Button: Erase\"\ntap \"Building:GoldVault\"\nwait 1");
        DragFromTray(game);
        Finish(game);
        game.Driver.Tap("Button:SetActiveLayout");

        Edit(game, "layout3");
        game.Driver.Tap("Button: Cancel"); // nothing has changed, so nothing is asked
        game.Driver.WaitFor("Button:CopyLayout");
        Edit(game, "layout3");
        Confirm(game, "Button: RemoveAll");
        // Here something has changed, so cancelling asks first. The cleared state is dropped, and
        // layout3 is still valid below.
        Confirm(game, "Button: Cancel");
        game.Driver.WaitFor("Button:CopyLayout");
        Assert.True(IslandManager.ProfileLayoutValid("layout3"));
        Leave(game);

        Assert.NotEqual(before, HomePlaces);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_layout_that_is_made_active_stays_so_when_the_window_is_closed_right_there()
    {
        using var game = Open();
        Edit(game, "layout2");
        game.Run("tap \"Button: Erase\"\ntap \"Building:GoldVault\"\nwait 1");
        DragFromTray(game);
        Finish(game);
        // The restart follows half a second after the tap and without Leave, so the choice must be
        // saved by then and not only on the way home.
        game.Run("tap \"Button:SetActiveLayout\"\nwait 0.5");
        var chosen = HomePlaces;
        game.Restart();

        Assert.Equal("layout2", IslandManager.ProfileLayoutKey());
        Assert.Equal(chosen, HomePlaces);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_building_that_is_finished_in_the_tray_is_listed_with_its_new_level()
    {
        using var game = Open();
        Edit(game, "layout2");
        game.Run("tap \"Button: Erase\"\ntap \"Building:OilTank\"\nwait 1");
        var id = Assert.Single(Assert.Single(Tray).CardIDs);
        // The upgrade takes two seconds and the wait four, so it ends while the building lies in
        // the tray. Its panel must then follow the card to the new FID.
        game.Edit(player => player.StartUpgrade(player.Find(id)!, TimeSpan.FromSeconds(2)));
        game.Run("wait 4");

        Assert.Equal(game.Player.FindCard(id)!.FID, Assert.Single(Tray).Def!.FriendlyID);
        DragFromTray(game);
        Assert.Empty(MapEditorManager.Instance.LayoutEditorRemovedBuildings());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_building_that_is_finished_in_a_layout_shows_its_new_level()
    {
        using var game = Open();
        Edit(game, "layout2");
        var vault = game.Building("buildingGoldVault");
        game.Edit(player => player.StartUpgrade(player.Find(vault.IID)!, TimeSpan.FromSeconds(2)));
        game.Run("wait 4");

        // Looks for the building by its card's ID, which stays the same through an upgrade while
        // the friendly ID changes with the level.
        var shown = SceneObject.All<BuildingController>(inactive: false).Single(building => building.BuildingCardMetaID == vault.IID);
        Assert.Equal("buildingGoldVault_5", shown.BuildingCardFriendlyID);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Buildings_that_are_finished_as_the_player_leaves_are_at_their_new_levels_at_home()
    {
        using var game = Open();
        // A running total: the first upgrade gets 0.85 s, the next 0.90 s, and so on. Leave waits
        // 0.6 s before it taps, so the upgrades end one after another around the change of
        // screens.
        var left = TimeSpan.FromSeconds(0.8);
        game.Edit(player =>
        {
            foreach (var card in player.Context.Cards(CardTypes.Building))
            {
                // Only buildings that stand on the island and have a next level can be upgraded
                // here.
                if (card.ValidPosition && player.Context.Building(card) is { LevelUpID.Length: > 0 })
                    player.StartUpgrade(card, left += TimeSpan.FromSeconds(0.05));
            }
        });

        Leave(game);
        game.Driver.Wait(2);

        Assert.DoesNotContain(SceneObject.All<BuildingController>(inactive: false), building =>
            ProfileManager.Instance.FindCard(building.BuildingCardMetaID) is { } card && building.ShowsFormerLevel(card));
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.3f)]
    public void A_gun_from_the_tray_stands_where_a_quick_hand_has_let_go(float seconds)
    {
        using var game = Open();
        Edit(game, "layout2");
        var gun = game.Building("buildingGun");
        // The tap needs the name without its prefix and level: buildingGun, cut after the eight
        // letters of "building", gives Building:Gun.
        game.Run($"tap \"Button: Erase\"\ntap \"Building:{FriendlyIDs.Base(gun.FID)["building".Length..]}\"\nwait 1");
        var panel = Assert.Single(Tray);
        var plot = UIBuildDialogBase.FindBuildingPlot(Island, panel.Def!)!;
        var seen = UIGame.Instance.Camera3D!.WorldToViewport(plot.Transform.Position);

        // Written out instead of using DragFromTray, whose stop on the way up would give the game
        // time to catch up. Here the touch goes straight to the plot and is released on arrival.
        game.Driver.Press(panel.Host.Name);
        game.Driver.Wait(0.1f);
        game.Driver.Move(seen.X, seen.Y, seconds);
        game.Driver.Release();
        game.Driver.Wait(1);

        Assert.Empty(Tray);
        Assert.Equal(plot.Location, Island.Card(gun.IID)!.Location);
        Assert.Contains(plot.BuildingObj!.AllBelow<Renderer>(inactive: false), part => part.Name == "Body");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_building_from_the_tray_stays_where_it_is_put_also_when_a_card_changes_meanwhile()
    {
        using var game = Open();
        Edit(game, "layout2");
        game.Run("tap \"Button: Erase\"\ntap \"Building:GoldVault\"\nwait 1");
        // The gold changes a card while the building is in the hand, and the refresh that may
        // follow must not send it back to the tray.
        DragFromTray(game, meanwhile: () => game.Edit(player => player.Holds(Commodities.Gold, 1)));

        Assert.Empty(MapEditorManager.Instance.LayoutEditorRemovedBuildings());
        Finish(game);
        Assert.True(IslandManager.ProfileLayoutValid("layout2"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void What_a_booster_has_strengthened_is_plain_again_when_that_is_taken_off_the_island()
    {
        using var game = Open(also: player => HomeScreen.Build(player, "buildingBoostGuard_1", 8, 11));
        Edit(game, "layout2");
        static bool IsBoosted() => SceneObject.All<BuildingController>(inactive: false).Any(
            building => building.Transform.Children().Any(part => part.Host.Name.HasPrefix("MapBuildingBoosted")));
        Assert.True(IsBoosted());

        // Removed through the manager, without a tap or a selection, so only the removal itself
        // can end the boost.
        MapEditorManager.Instance.LayoutEditorRemoveBuilding(
            game.Player.Cards(CardTypes.Building).Single(card => card.FID.HasPrefix("buildingBoostGuard")).IID);
        game.Run("wait 1");

        Assert.False(IsBoosted());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_new_way_from_a_pier_stays_on_show_when_another_theme_is_tried()
    {
        using var game = Open();
        Edit(game, "layout1");
        var before = WayFromPier();
        game.Run("drag 0.5 0.5 to 0.5 0.8\nwait 0.6\ntap \"Pier:1\"\nwait 0.6\ntap \"Button:PierReshuffle\"\nwait 0.5");
        var shuffled = WayFromPier();
        Assert.NotEqual(before, shuffled);

        game.Run("back\nwait 0.6");
        game.Run("tap \"Button: Theme\"\nwait 0.6");
        game.Tap(HomeScreen.Find<UIButton>("Look:attributeThemeICE", "Button:Test"));
        WaitForTools(game);
        // Trying a theme must keep the route that was shuffled but not yet saved, and not bring
        // back the earlier one.
        Assert.Equal(shuffled, WayFromPier());

        // Joined into text, so that the value kept from before is a snapshot and is compared by
        // content.
        static string WayFromPier() =>
            string.Join(' ', LevelBuilder.Instance.Route!.Piers!.Find(pier => pier.PierNumberUI == 1)!.Route!);
    }

    [Fact]
    public void The_tray_makes_way_for_a_selection_and_a_failed_save_leads_back_to_the_choice()
    {
        using var game = Open();
        Edit(game, "layout2");
        game.Run("tap \"Building:GoldVault\"\nwait 0.8");
        Assert.False(UILayoutBuildDialog.GetBuildDialog()!.IsUp);
        Assert.Equal("Erase", SceneObject.Named("Button:Remove")!.Need<UITextBlock>("TextBlock").ConvertedText);
        game.Run("tap \"Button:Remove\"\nwait 1");
        Assert.True(UILayoutBuildDialog.GetBuildDialog()!.IsUp && Tray.Length == 1);

        // Makes the save that follows fail. The erased vault is then not stored, which is why
        // layout2 still counts as valid at the end.
        game.Transport.SetMsgNonce(-5);
        Confirm(game, "Button: Finish");
        game.WaitUntil(() => Window.Asking && UISelectLayoutDialog.IsShowing(), "the error and the choice", 10);
        Assert.True(IslandManager.ProfileLayoutValid("layout2"));
    }

    [Fact]
    public void The_scouts_view_hides_mines_and_vehicles_until_the_island_changes()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Veteran, pictures: true);
        Enter(game);
        Edit(game, "layout2");
        var all = Defenders();
        // If both taps counted, the second would switch the view back and the check below would
        // find all defenders again.
        game.Run("screenshot layouts-own-view.png\ntap \"Button: ScoutView\"\ntap \"Button: ScoutView\""); // a double click
        game.Run("wait 0.3\nscreenshot layouts-scout-view.png");
        Assert.True(Defenders() < all && !MinesAreMarked);
        game.Driver.Tap("Button: Erase");
        Assert.True(Defenders() == all && MinesAreMarked);

        game.Driver.Tap("Button: ScoutView");
        var garage = game.Building("buildingJetRoost").IID;
        game.Edit(player => player.StartUpgrade(player.Find(garage)!, TimeSpan.FromSeconds(2)));
        // Starting the upgrade leaves the scout's view on; it ends when the upgrade is finished,
        // which the wait of four seconds covers.
        Assert.False(MinesAreMarked);
        game.Run("wait 4");
        Assert.True(Defenders() == all && MinesAreMarked);

        game.Run("tap \"Button: LayoutEditorTab\"\nwait 0.5\nscreenshot layouts-tools-away.png");
        Assert.False(game.Driver.Sees("Button: Erase"));
        game.Run("tap \"Button: LayoutEditorTab\"\nwait for \"Button: Erase\"");
        Assert.Empty(game.Problems);

        static int Defenders() => SceneObject.All<EnemyBaseController>(inactive: false).Count();
    }

    [Fact]
    public void A_raider_sees_no_more_than_the_scouts_view_promises()
    {
        using var game = PlayedGame.Start(player =>
        {
            player.Seed(1);
            PreparedPlayers.Veteran(player);
        });
        SquadBuilderHelper.TransitionToSquadBuilderOrStart(MetaConstsManager.MetaConsts.MissionUID_pvpEnemy);
        game.WaitForIsland();
        game.Driver.Wait(1);

        Assert.False(MinesAreMarked);
        var garages = SceneObject.All<EnemyBrainSpawn>().Where(spawn => spawn.Name == "VehicleSpawner").ToList();
        // Without a garage the next check would have nothing to look at and would pass. Vehicles
        // may exist below a garage, but none may be active.
        Assert.NotEmpty(garages);
        Assert.DoesNotContain(
            garages.SelectMany(garage => garage.Host.AllBelow<EnemyBaseController>()),
            vehicle => vehicle.Host.ActiveInHierarchy);
    }

    static byte[] Picture(string layout) => File.ReadAllBytes(IslandManager.LayoutPictureFile(layout));

    /// <summary>
    /// The extra preparation runs last, on top of the captain and his gems, and before the game
    /// starts, so its buildings are there from the beginning.
    /// </summary>
    static PlayedGame Open(bool pictures = false, Action<PlayerProfile>? also = null)
    {
        var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Holds(Commodities.Gem, 2000);
            also?.Invoke(player);
        }, pictures);
        Enter(game);
        return game;
    }

    static void Enter(PlayedGame game) => game.Run("""
        tap "Button:EditLayout"
        wait for "Button:CopyLayout"
        wait 0.6
        """);

    static void Edit(PlayedGame game, string layout)
    {
        game.Run($"tap \"Layout:{layout}\"\ntap \"Button:EditThisLayout\"\nwait 0.5");
        WaitForTools(game);
    }

    static void WaitForTools(PlayedGame game)
    {
        // A dialog that does not exist yet also keeps the wait going, since null does not match
        // the pattern.
        game.WaitUntil(() => UILayoutBuildDialog.GetBuildDialog().Alive is { Transitioning: false }, "the tray");
        game.Driver.Wait(0.5f);
    }

    /// <summary>
    /// Fits only buttons that ask before they act, as the second tap needs the action button of
    /// that question.
    /// </summary>
    static void Confirm(PlayedGame game, string button) => game.Run($"tap \"{button}\"\nwait 0.5\ntap \"Button: Action\"\nwait 0.8");

    static void Finish(PlayedGame game)
    {
        Confirm(game, "Button: Finish");
        game.Run("wait for \"Button:CopyLayout\"\nwait 0.6");
    }

    static void Leave(PlayedGame game)
    {
        // The name without a space is the button of the choice; "Button: Cancel" with a space
        // belongs to the editor's tools. Call this only when the choice is on show.
        game.Run("wait 0.6\ntap \"Button:Cancel\"");
        game.WaitForScreen(MenuModes.MainMenu);
        game.Driver.Wait(1);
    }

    /// <summary>One touch: from the first panel up to a free plot in view.</summary>
    static void DragFromTray(PlayedGame game, bool picture = false, Action? meanwhile = null)
    {
        // The leftmost panel is taken, so the tray must not be empty.
        var panel = Tray.MinBy(panel => panel.Transform.Position.X)!;
        // Looked for anew at each drag, because the building placed before has used up its plot.
        var plot = UIBuildDialogBase.FindBuildingPlot(Island, panel.Def!)!;
        var seen = UIGame.Instance.Camera3D!.WorldToViewport(plot.Transform.Position);
        game.Driver.Press(panel.Host.Name);
        // The touch first goes up out of the tray and rests there, so that the building is in the
        // hand before it is carried across to the plot.
        game.Driver.Move(0.13f, 0.4f);
        game.Driver.Wait(0.3f);
        game.Driver.Move(seen.X, seen.Y);
        game.Driver.Wait(0.1f);
        if (picture)
            game.Driver.Screenshot("layouts-carrying.png");
        meanwhile?.Invoke();
        game.Driver.Release();
        game.Driver.Wait(0.8f);
    }
}
