using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>What the tests of raids on captains, and of what those bring home, share.</summary>
static class RivalSteps
{
    public static HarbourController Harbour =>
        LevelBuilder.Instance.GetHarbourController(HarbourController.HarbourID.Pvp)!;

    public static MetaProfilePeek Rival => PVPManager.Instance.PVPSessionContext!.ProfilePeek!;

    /// <summary>A captain whose carrier is still a wreck.</summary>
    public static void Stranded(PlayerProfile player)
    {
        PreparedPlayers.Captain(player);
        player.Remove(player.FindByFID(AttributeCardDefinition.Carrier)!);
    }

    public static MetaCard AddBarge(PlayerProfile player, string ratingAndLevel, int dock, params string[] cargo) =>
        player.Add(new MetaCard { FID = MiscCards.BargePrefix + ratingAndLevel, Value = dock, Rewards = cargo });

    public static void GiveStars(PlayerProfile player, int halves)
    {
        var stars = player.FindByFID("commodityStar")!;
        (stars.EventTS, stars.ValueEvent) = (new ServerTime(player.Now.Date), halves);
    }

    extension(PlayedGame game)
    {
        /// <summary>Has the home island's camera glide there, as the buttons do that lead somewhere.</summary>
        public void LookAt(Vector3 place)
        {
            if (UIGame.Instance.Mode == UIGame.InputMode.Idle)
                game.Driver.Tap(0.5f, 0.5f);
            game.WaitUntil(() => UIGame.Instance.Mode == UIGame.InputMode.Inactive, "the camera's rest");
            UIGame.Instance.CenterCameraOn(place, tutorialZoom: false);
            game.Driver.Wait(1);
        }

        public void LookAtCarrier()
        {
            game.WaitForScreen(MenuModes.MainMenu);
            game.LookAt(SceneObject.First<PVPCarrierUI>()!.Transform.Position);
        }

        public void LookAtHarbour()
        {
            game.WaitForScreen(MenuModes.MainMenu);
            game.LookAt(Harbour.Transform.Position);
        }

        public void LookAtPlot()
        {
            SeaMapSteps.MapScreen.LookAt(SceneObject.First<UIPlotPVP>()!.Transform.Position);
            game.Driver.Wait(0.5f);
        }

        /// <summary>At home another button has the same name.</summary>
        public void TapRaid() => game.Tap(SceneObject.Named("Grid:PVPAttack")!.Need<UIButton>("Button:Attack"));

        /// <summary>Taps the plus of the trophies or of the shield.</summary>
        public void TapAdd(string counter) =>
            game.Tap(HomeScreen.Find<UIButton>($"PF_Currency:commodity{counter}", "Button:Add"));

        /// <summary>Taps a button of a dialog that is just opening.</summary>
        public void Answer(string button)
        {
            game.Driver.WaitFor(button);
            game.Driver.Wait(0.3f);
            game.Driver.Tap(button);
            game.Driver.Wait(0.3f);
        }

        /// <summary>Large sums of gems are asked about once more.</summary>
        public void ConfirmIfAsked()
        {
            if (ModalPurchaseConfirmationDialog.FetchDialog().Alive is { IsOpen: true })
                game.Answer("Button: Purchase");
        }

        public void WatchClip()
        {
            game.WaitUntil(() => Window.Asking, "the clip");
            game.Run("wait 30\nback");
            game.WaitUntil(() => MissionManager.Instance.FreePvPSpinActive, "the clip's reward");
            game.Driver.Wait(0.5f);
        }

        /// <summary>On the first raider of the battle log, also at the cost of the player's shield.</summary>
        public void Revenge()
        {
            var shielded = MenuMode_Helpers.GetShieldSeconds() >= MetaConstsManager.MetaConsts.PvpShieldWarningPromptTime;
            game.Driver.Tap("Button: Revenge");
            if (shielded)
                game.Answer("Button: Action");
        }

        /// <summary>From the landing to the fall of the headquarters, and the server's word on it.</summary>
        public void WinRaid()
        {
            game.WaitForMission();
            do
            {
                foreach (var member in SquadController.Instance.GetSquad())
                    member.Get<Health>().Alive?.Reset();
            }
            while (game.WinFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase);

            game.WaitUntil(
                () => LevelController.LevelExiting && LevelController.Instance.ExitResponseValid, "the result");
        }
    }
}
