namespace Dravon;

/// <summary>Who holds a resource base, and what it shows.</summary>
/// <remarks>The card's collection is empty for the player's own base; else it has the holder's id and name.</remarks>
public static class RBaseCardExtensions
{
    extension(MetaCard card)
    {
        public bool OwnRBase() => card.Type == CardTypes.RBase && card.Collection is null or [];

        public string RBaseOwnerName() => card.Collection switch
        {
            _ when card.Type != CardTypes.RBase => "",
            null or [] => ProfileManager.Instance.GetName(),
            [_, _, var encoded, ..] => ((MetaUTF8String)encoded).Text,
            [_, var plain] => plain,
            [_] => "",
        };

        public string RBaseOwnerID() => card.Collection switch
        {
            _ when card.Type != CardTypes.RBase => "",
            [var holder, ..] => holder,
            null or [] => ProfileManager.Instance.GetProfile().AdminID ?? "",
        };

        public string[] RBaseDisplayResources() =>
            ProfileManager.Instance.Rules.Definition<RBaseCardDefinition>(card)?.DisplayResources ?? [];

        /// <summary>Sorts the base's buildings by what has happened to them since the stage before.</summary>
        /// <returns>Whether there is any of either kind.</returns>
        public bool NewAndUpgradedBuildings(
            IslandCards islandCards, out List<MetaCard> newBuildings, out List<MetaCard> upgradedBuildings)
        {
            (newBuildings, upgradedBuildings) = ([], []);
            var hash = ProfileManager.Instance.Rules.Definition<RBaseCardDefinition>(card)?.BaseHash;
            if (hash == null || MetaMissionsGlobalManager.Find(hash)?.GetStage(card.Value - 1) is not { } stageBefore)
                return false;

            var before = stageBefore.Placements.Select(placed => placed.CardFID).ToList();
            foreach (var building in islandCards.Buildings)
            {
                var earlier = before.Find(id => FriendlyIDs.Base(id) == building.StrippedFID());
                if (earlier == null)
                {
                    newBuildings.Add(building);
                }
                else if (earlier != building.FID)
                {
                    upgradedBuildings.Add(building);
                    before.Remove(earlier);
                }
            }

            return newBuildings.Count + upgradedBuildings.Count > 0;
        }
    }
}
