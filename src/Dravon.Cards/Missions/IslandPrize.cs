namespace Dravon.Cards;

/// <summary>A pack that an island pays holds one of a few members, whom the player sees before the raid.</summary>
public static class IslandPrize
{
    const int MostMembers = 5;

    /// <param name="pack">The first steps of all members that the pack can hold.</param>
    /// <returns>The rarest first. Each rarity of the pack is there, so its odds hold.</returns>
    public static List<string> Members(IEnumerable<string> pack, string missionUID, CardCatalog catalog)
    {
        var members = pack.Order(StringComparer.Ordinal).ToArray();
        var chance = new Rand.RandClass((uint)GlobalStringCache.GetHashCode(missionUID));
        for (var left = members.Length; left > 1; left--)
            members.Swap(left - 1, chance.RandomInt(left));

        return
        [
            .. members.DistinctBy(RarityOf).Concat(members).Distinct().Take(MostMembers).OrderByDescending(RarityOf),
        ];

        CardRarity RarityOf(string member) => catalog.GetRarity(member, CardRarity.Common);
    }
}
