namespace Dravon.Game.Tests;

/// <summary>Steps that the tests of the map and of the way to a raid share.</summary>
static class SeaMapSteps
{
    public static Transform MapEye => MenuController.GetMap3DCamera()!.Transform;

    /// <summary>What lies in the middle of the picture.</summary>
    public static Vector3 MapMiddle => IslandView.Of(MapEye.Position, MapEye.Rotation, height: 0.16f).Focus;

    public static MenuMode_Archipelago MapScreen => MenuController.Instance.RawLogicMode<MenuMode_Archipelago>()!;

    public static MenuMode_IslandInspector Inspector =>
        MenuController.Instance.RawLogicMode<MenuMode_IslandInspector>()!;

    public static string TodaysMission =>
        ArchipelagoManager.Instance.CurrentCyclingMissions.First(mission => mission.IsModeCycling).Hash;

    public static ArchGridCell CellAt(int row, int column) => SceneObject.First<ArchGrid>()!.Cell(new(row, column))!;

    public static string TextOf(string name) =>
        SceneObject.All<UITextBlock>(inactive: false).First(text => text.Name == name).Text;

    extension(PlayedGame game)
    {
        public PlayedGame OnTheMap()
        {
            if (MenuController.GetMode() != MenuModes.Archipelago)
                game.Driver.Tap("Button: Map");
            game.WaitForScreen(MenuModes.Archipelago);
            return game;
        }

        /// <summary>From the end of a raid, which leads back to the map unless the game has restarted.</summary>
        public void GoHome()
        {
            game.LeaveResults();
            if (MenuController.GetMode() == MenuModes.Archipelago)
                game.OnTheMap().Driver.Tap("Button: Home");
            game.WaitForScreen(MenuModes.MainMenu);
            game.Driver.WaitFor("Building:HQ");
        }

        /// <summary>From the island of somebody else's resource base to the banner that greets its new holder.</summary>
        public void WinBase()
        {
            game.Driver.Tap("Button: Attack");
            game.WinRaid();
            LevelController.SetMode(LevelController.Mode.Exit);
            game.WaitUntil(
                () =>
                {
                    ModalCardRewardDialog.ForceDismissDialog();
                    return SceneObject.Named("PF_HUD_CapturedEffect") != null && TransitionManager.ScreenIsClear;
                },
                "the banner");
        }

        public void WaitForScreen(MenuModes mode) => game.WaitUntil(
            () => MenuController.GetMode() == mode && MenuController.IsFreeForInput && PlayedGame.FrontEndIsOpen
                && !MenuController.Instance.RawLogicMode(mode)!.TransitionInActive,
            $"the screen {mode}");

        /// <summary>As another screen would have the map do it.</summary>
        public void OpenPopup(string missionUID)
        {
            MenuMode_Archipelago.Open(new Destination.Island(missionUID));
            game.Driver.WaitFor("Button: CloseDialog");
            game.Driver.Wait(0.3f);
        }

        public void Inspect(string missionUID)
        {
            game.OpenPopup(missionUID);
            game.Attack();
        }

        /// <summary>From an open popup to the uncovered island.</summary>
        public void Attack()
        {
            game.Driver.Tap("Button: Attack");
            game.WaitForIsland();
        }

        public void WaitForIsland()
        {
            game.WaitForScreen(MenuModes.IslandInspector);
            game.WaitUntil(() => Inspector.IslandValid, "the island");
        }

        /// <summary>At the uncovered island.</summary>
        /// <param name="pier">Counted from 0.</param>
        public void ChoosePier(int pier) => game.Run($"""
            tap "Button: Pier Info Tab"
            wait 1
            tap "Button: Pier {pier}"
            wait 0.5
            """);

        public void TapAt(Vector3 place)
        {
            var seen = MenuController.GetMap3DCamera()!.WorldToViewport(place);
            game.Driver.Tap(seen.X, seen.Y);
        }
    }
}
