using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Short ways to give a test's player something, and to ask what has become of it.</summary>
static class PlayerSetUp
{
    extension(PlayerProfile player)
    {
        /// <summary>Changes the player's first card of that kind; adds one if there is none.</summary>
        /// <param name="level">As the card stores it: 0 is the first.</param>
        public PlayerProfile Owns(string friendlyID, int level = 0, TimeSpan? upgradeLeft = null)
        {
            var card = player.FindByFID(friendlyID) ?? player.Add(friendlyID);
            card.Level = level;
            if (upgradeLeft is { } left)
                player.StartUpgrade(card, left);
            return player;
        }

        /// <summary>Exactly so much of a commodity, whatever the stores can take.</summary>
        public PlayerProfile Holds(string commodity, int amount)
        {
            (player.FindByFID(commodity) ?? player.Add(commodity)).Quantity = amount;
            return player;
        }
    }

    extension(RuleContext player)
    {
        public int LevelOf(string friendlyID) => player.Owned.First(card => card.FID == friendlyID).Level;
    }
}
