using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Short ways to give a test's player something.</summary>
static class PlayerSetUp
{
    extension(PlayerProfile player)
    {
        /// <summary>Adds the card unless the player has one with this id. A card's level is part of its id.</summary>
        /// <param name="instead">The card that becomes this one, so that a building keeps its place.</param>
        public PlayerProfile Owns(string friendlyID, string? instead = null, TimeSpan? upgradeLeft = null)
        {
            var card = player.FindByFID(instead ?? friendlyID) ?? player.Add(friendlyID);
            card.FID = friendlyID;
            if (upgradeLeft is { } left)
                player.StartUpgrade(card, left);
            return player;
        }

        /// <summary>Exactly so much of a commodity, whatever the stores can take.</summary>
        public PlayerProfile Holds(string commodity, int amount)
        {
            (player.FindByFID(commodity) ?? player.Add(commodity)).Value = amount;
            return player;
        }
    }
}
