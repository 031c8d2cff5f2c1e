namespace Dravon.Server.Tests;

/// <summary>Short ways to set a test player up and to send the commands on cards.</summary>
static class PlayerSteps
{
    extension(TestPlayer player)
    {
        /// <param name="amounts">"Gold:500"</param>
        public void Holds(params string[] amounts) => player.Edit(profile =>
        {
            foreach (var (kind, amount) in Pairs.Numbers(amounts))
                profile.FindByFID(Commodities.Prefix + kind)!.Value = amount;
        });

        public MetaID Owns(string id) => player.Read(profile => profile.Add(id).IID);

        /// <summary>Turns one of the starter's cards into another level.</summary>
        public MetaID Has(string id, string instead) => player.Read(profile =>
        {
            var card = profile.FindByFID(instead)!;
            card.FID = id;
            return card.IID;
        });

        public MetaCard Stored(MetaID id) => player.Cards.Single(card => card.IID == id);

        public TestReply LevelUp(MetaID card, bool immediate = false, int levels = 1) =>
            player.Send("LevelUp", ints: [immediate ? 1 : 0, levels], ids: [card]);

        public TestReply Build(string baseID, int column, int row) =>
            player.Send("StartBuilding", [baseID], [column, row, 0]);

        public void Waits(double seconds) => player.Clock.Advance(TimeSpan.FromSeconds(seconds));
    }
}
