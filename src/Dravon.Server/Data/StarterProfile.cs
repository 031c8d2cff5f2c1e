/*
 * Fills a new player's record from the settings in Profile and from the player's clock, then adds
 * the starting cards, so player.Now must be set before Equip is called.
 */
using System.Security.Cryptography;

namespace Dravon.Server;

/// <summary>What a new player begins with.</summary>
public sealed class StarterProfile
{
    public Tracks Profile = new();
    public MetaCard[] Cards = [];

    public void Equip(PlayerProfile player)
    {
        var record = player.Record;
        record.Name = new MetaUTF8String("");
        record.AdminID = ProfileStore.NewID('m');
        record.InviteID = ProfileStore.NewID('i');
        record.FirstLogin = new ServerTime(player.Now);
        // Draws 0 to 9999 and divides by 100, so 1234 becomes 12.34 and 100 is never reached.
        record.Random = RandomNumberGenerator.GetInt32(10_000) / 100f;
        record.InitialRewardIndex = Profile.InitialRewardIndex;
        record.ConstantRewardIndex = Profile.ConstantRewardIndex;
        record.ConstantRewardTime = new ServerTime(player.Now.AddSeconds(Profile.FirstConstantRewardSeconds));
        record.DEPRECATED_RainDay = 1;
        record.PushNotifs = Profile.PushNotifs;

        // Each player gets new card objects, so equipping two players from one profile does not
        // put the same instance in both.
        foreach (var card in Cards)
            player.Add(new MetaCard(card));
    }

    /// <summary>Where the player stands on the reward tracks.</summary>
    public sealed class Tracks
    {
        public int InitialRewardIndex, ConstantRewardIndex, PushNotifs, FirstConstantRewardSeconds;
    }
}
