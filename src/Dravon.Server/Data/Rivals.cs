namespace Dravon.Server;

/// <summary>The other captains of the world. All about one follows from their id, so none has to be stored.</summary>
static class Rivals
{
    static readonly string[] Names =
    [
        "Mira Kelp", "Old Barnaby", "Tansy Reef", "Odo Bilge", "Captain Pickle", "Lulu Lanyard", "Hob Driftwood",
        "Saffy Gale", "Nils Halyard", "Dot Mackerel", "Big Ferdinand", "Wren Tiller",
    ];

    public static string NameOf(MetaID rival) => Names[NumberOf(rival) % Names.Length];

    /// <summary>The rival's captain and home island.</summary>
    public static MetaProfilePeek Peek(MetaID rival, PlayerProfile player)
    {
        var data = player.Data;
        var model = data.Opponents[NumberOf(rival) / Names.Length % data.Opponents.Length];
        var deeds = model.Land.Where(segment => segment != HomeLand.FirstSegment).Select(HomeLand.DeedOf);
        List<MetaCard> cards =
        [
            new(data.Starter.Cards.First(card => card.TypeIn(data.Definitions) == CardTypes.Island)),
            new() { FID = $"heroHero_1_{model.Captain}" },
            new() { FID = Commodities.Trophy, Value = model.Trophies },
            PathCard(model, player.Context),
            .. deeds.Select(deed => new MetaCard { FID = deed }),
            .. model.BuildingCards(),
        ];
        foreach (var (index, card) in cards.Index())
        {
            card.IID = $"r{index}";
            card.ValidateAttributesCard([], data.Definitions);
        }

        var peek = new MetaProfilePeek { Name = new MetaUTF8String(NameOf(rival)) };
        (peek.Troops, peek.TroopCount) = MetaTroops.Count(model.Troops);
        peek.PackCards(cards);
        return peek;
    }

    /// <summary>The same in every process, unlike a text's own hash code.</summary>
    static int NumberOf(MetaID rival) => GlobalStringCache.GetHashCode(rival.ToString()) & int.MaxValue;

    static MetaCard PathCard(Opponent model, RuleContext rules)
    {
        var paths = new PierPaths(rules);
        foreach (var pier in model.Land)
            paths.SetGridLocations(0, pier, model.WayFrom(pier));

        var card = new MetaCard { FID = PierPaths.CardID };
        paths.EncodeToCard(card);
        return card;
    }
}
