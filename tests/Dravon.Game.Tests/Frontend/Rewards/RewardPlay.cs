namespace Dravon.Game.Tests;

/// <summary>What a player does with packs and reveals.</summary>
static class RewardPlay
{
    extension(PlayedGame game)
    {
        public void OpenPacks()
        {
            game.WaitForFrontEnd();
            game.Driver.Tap("Button: Gacha");
            game.WaitUntil(
                () => MenuController.GetMode() == MenuModes.Gacha && MenuController.IsFreeForInput, "the packs");
            game.Loop.Step(60);
        }

        /// <summary>Taps as fast as it can until the reveal is over.</summary>
        /// <returns>How many cards came out.</returns>
        public int TapThroughReveal()
        {
            game.WaitUntil(ModalCardRewardDialog.IsActive, "the reveal");
            var face = ModalCardRewardDialog.FetchDialog()!.Host.Need("CardReward");
            var (cards, showed) = (0, false);
            game.WaitUntil(() =>
            {
                cards += face.Active && !showed ? 1 : 0;
                showed = face.Active;
                if (ModalCardRewardDialog.IsActive())
                    game.Driver.Tap("Button: Dismiss");
                return !ModalCardRewardDialog.IsActive();
            }, "the last card");
            return cards;
        }

        /// <summary>Whatever the server is asked next, it finds these upgrades finished, and tells of them too.</summary>
        public void EndWithNextReply(params string[] cards) => game.Server.Edit(game.Profile.GetUID(), player =>
        {
            foreach (var card in cards)
                player.StartUpgrade(player.Cards.First(owned => owned.FID.HasPrefix(card)), TimeSpan.FromSeconds(0.05));
        });

        /// <summary>Taps one of several controls of one name.</summary>
        public void Tap(UIElement element)
        {
            var point = MenuController.MainUICamera!.WorldToViewport(element.Transform.Position);
            game.Driver.Tap(point.X, point.Y);
        }
    }
}
