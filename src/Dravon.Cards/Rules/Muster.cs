namespace Dravon.Cards;

/// <summary>
/// How strong an island is along each of its ways. It holds a raid if that is more than the raider's own island has.
/// </summary>
/// <remarks>
/// All that defends counts as hit points of an unarmed hut: what it has itself, times what its skills, boosters and
/// research add. The figures guess how long each kind would hold a squad up.
/// </remarks>
public sealed class Muster
{
    /// <summary>In percent: no island is safe, and none is lost for sure.</summary>
    const double LeastChance = 5, MostChance = 95;

    /// <summary>Who attacks a resource base brings so much of what it had when it was captured.</summary>
    const double BaseRaiderShare = 0.9;

    const double Wall = 0.4, EmptyGun = 0.3, Mines = 4.7, FlakCannon = 1.2, HeadquartersGun = 0.8, Unarmed = 0.27;
    const double Headquarters = 0.5, Garage = 0.5, Vehicle = 1100, Mech = 2000, GuardPerBunk = 300;

    /// <summary>Of a gun's strength, for each level that its ammunition was studied.</summary>
    const double PerResearch = 0.12;

    /// <summary>A hut that gets one more guard each second would be so many times as strong.</summary>
    const double PerGuardASecond = 1.2;

    /// <summary>
    /// A gun that helps to defend so many other buildings on the way is twice as strong; none is ever three times as
    /// strong.
    /// </summary>
    const double CoveredForTwice = 4;

    /// <summary>Of the whole way, for each rarity that the blocker may bar, while it bars somebody.</summary>
    const double PerBarredRarity = 0.03;

    readonly RuleContext island;
    readonly PierPaths paths;
    readonly List<EquippedBuff> skills;
    readonly MetaCard[] learnt;
    readonly Boosters boosters;
    readonly List<Post> posts = [];
    readonly double barred = 1;

    /// <param name="island">The buildings, ways and skills; on a home island all that its owner has.</param>
    /// <param name="troops">Of the headquarters.</param>
    public Muster(RuleContext island, MetaTroops? troops)
    {
        this.island = island;
        paths = new PierPaths(island);
        paths.DecodeFromCard(island.FindCard(PierPaths.CardID));
        (skills, learnt) = (island.PriceBuffs, island.Cards(CardTypes.Attribute));

        List<(MetaCard Card, BuildingCardDefinition Kind)> buildings = [];
        foreach (var card in island.Cards(CardTypes.Building))
        {
            if (!card.GetRemoved() && island.Building(card) is { Level: > 0 } kind
                && kind.Attackable() != Attackable.None)
                buildings.Add((card, kind));
        }

        boosters = new Boosters(buildings.Select(building => building.Card), island);
        foreach (var (card, kind) in buildings)
        {
            posts.Add(new(card, kind, StrengthOf(card, kind, troops)));
            if (kind.BaseID == BuildingCardDefinition.Blocker && card.AssignedIIDs is [{ Valid: true }, ..])
                barred += PerBarredRarity * kind.Level;
        }
    }

    /// <summary>
    /// Of its strength, what a building away from the way sends to help. So at home no way is much better than the next
    /// one that the game may lay, while in a resource base all depends on the way.
    /// </summary>
    double Help { get; init; } = 0.5;

    /// <summary>How likely a home island of this strength holds, in percent.</summary>
    /// <param name="raider">The strength of the captain who attacks it: mostly the level of its headquarters.</param>
    public static double HoldPercent(double strength, int raider, MetaConsts tunables)
    {
        var raiders = tunables.PvpRaiderStrength;
        return HoldPercent(strength, raiders[Math.Clamp(raider, 1, raiders.Length) - 1]);
    }

    /// <summary>The same for a resource base, which has one pier.</summary>
    /// <param name="cards">The base as its holder has arranged it.</param>
    /// <param name="stage">The base as it was captured.</param>
    /// <param name="way">Null for the one in the cards.</param>
    public static double BaseHoldPercent(
        IReadOnlyList<MetaCard> cards, MetaStageData stage, RuleContext player, IReadOnlyList<GridLocation>? way = null)
    {
        // Squared, for a base has few buildings, and little can be won by moving them.
        var share = Strength(cards, way) / Strength(stage.BuildIsland(), null);
        return HoldPercent(share * share, BaseRaiderShare);

        double Strength(IReadOnlyList<MetaCard> cards, IReadOnlyList<GridLocation>? way)
        {
            var island = new StoredPlayer(
                player.Definitions, player.BuffDefinitions, player.Tunables, cards, player.Now);
            var muster = new Muster(island, troops: null) { Help = 0 };
            return muster.Along(way ?? muster.WayFrom(pier: 0));
        }
    }

    /// <summary>Along the way from a pier.</summary>
    public double From(int pier) => Along(WayFrom(pier));

    public double Along(IReadOnlyList<GridLocation> way)
    {
        var sides = posts.ToLookup(post => post.Meets(way));
        var (met, help) = (sides[true].ToList(), Help * sides[false].Sum(post => post.Strength));
        return (met.Sum(post => post.Strength * (1 + Cover(met.Count(post.Covers)))) + help) * barred;

        static double Cover(int covered) => 2 * covered / (covered + CoveredForTwice);
    }

    /// <summary>The guns that fire at raiders from a pier.</summary>
    public List<MetaCard> GunsAt(int pier)
    {
        var way = WayFrom(pier);
        return posts.FindAll(post => post.IsGun && post.Meets(way)).ConvertAll(post => post.Card);
    }

    /// <summary>The way that the game has laid; until it has, the island's own, or a straight one.</summary>
    public IReadOnlyList<GridLocation> WayFrom(int pier)
    {
        if (paths.GetGridLocations(0, pier) is { Count: > 0 } way)
            return way;

        var land = island.Definition<IslandCardDefinition>(island.Cards(CardTypes.Island).FirstOrDefault());
        if (land?.WayFrom(pier) is [_, ..] made)
            return made;

        var goal = posts.Find(post => post.Kind.IsHeadquarters)?.Card.Location;
        return land?.PierLocations().ElementAtOrDefault(pier) is { } start && goal is { } end
            ? Hex.Line(start.ToHex(), end.ToHex()).ConvertAll(hex => hex.ToGridLocation())
            : [];
    }

    /// <summary>Whatever is added to the island raises it, if only by a little.</summary>
    static double HoldPercent(double ours, double theirs) =>
        LeastChance + ((MostChance - LeastChance) * ours * ours / ((ours * ours) + (theirs * theirs)));

    static double Loaded(MetaCard card, int slot) =>
        (double)(card.AssignedAmmos?.ElementAtOrDefault(slot) ?? 0) / BuildingAmmo.Full;

    /// <summary>A level is worth about a fifth more, as in the data of buildings.</summary>
    static double Growth(int level) => Math.Pow(1.2, Math.Max(level, 1) - 1);

    double StrengthOf(MetaCard card, BuildingCardDefinition kind, MetaTroops? troops)
    {
        double health = 1, attack = 1, guards = 0, rate = 0;
        var element = card.Element(island);
        foreach (var buff in skills.Concat(boosters.BuffsOf(card)))
        {
            health = buff.Modify((float)health, Stats.BuildingHealth);
            attack += buff.DamageShare(Stats.BuildingAttack, element);
            guards = buff.Modify((float)guards, Stats.MoreGuards);
            rate = buff.Modify((float)rate, Stats.GuardInterval);
        }

        if (rate > 0 && kind.CanGetMoreGuards())
            attack += PerGuardASecond * guards / rate;
        return PlainStrength(card, kind, troops) * health * attack;
    }

    double PlainStrength(MetaCard card, BuildingCardDefinition kind, MetaTroops? troops)
    {
        var armed = new MetaCard(card);
        armed.ValidateAttributesCard(learnt, island.Definitions);
        double health = kind.HitPoints;
        return (kind.BuildingSubType, kind.BaseID) switch
        {
            (BuildingCardDefinition.BuildingSubTypeWall, _) => Wall * health,
            (_, BuildingCardDefinition.Minefield) => health * (EmptyGun + (Mines * Loaded(armed, 0))),
            (_, BuildingCardDefinition.FlakCannon) => FlakCannon * health,
            (BuildingCardDefinition.BuildingSubTypeTurret, _) => health * (EmptyGun + Armed(armed, 1)),
            _ when kind.IsVehicleBunker() => (Garage * health) + Armed(armed, 1),
            (BuildingCardDefinition.BuildingSubTypeBunker, _) => health,
            (BuildingCardDefinition.BuildingSubTypeHomeBase, _) =>
                (Headquarters * health) + Armed(armed, HeadquartersGun * health) + Guards(troops),
            _ => Unarmed * health,
        };
    }

    /// <param name="gun">What a loaded gun of the first level is worth.</param>
    double Armed(MetaCard card, double gun)
    {
        var total = 0.0;
        foreach (var (slot, id) in (card.AssignedFIDs ?? []).Index())
        {
            var level = Level(id);
            total += Loaded(card, slot) * (
                id.HasPrefix(AttributeCardDefinition.Mech) ? Mech * Growth(level)
                : id.HasPrefix(AttributeCardDefinition.Vehicle) ? Vehicle * Growth(level)
                : id.HasPrefix(AttributeCardDefinition.EmptySlot) ? 0
                : gun * (1 + (PerResearch * (level - 1))));
        }

        return total;
    }

    double Guards(MetaTroops? troops) => (troops?.Troops ?? []).Zip(troops?.TroopCount ?? []).Sum(squad =>
        island.Definitions.CardDefinition<AttributeCardDefinition>(squad.First) is { } guard
            ? GuardPerBunk * Math.Max(guard.TroopSlots, 1) * squad.Second * Growth(guard.Level)
            : 0);

    int Level(string id) => island.Definitions.CardDefinition<AttributeCardDefinition>(id)?.Level ?? 1;

    /// <summary>A building and what it adds to the ways that pass it.</summary>
    sealed record Post(MetaCard Card, BuildingCardDefinition Kind, double Strength)
    {
        public bool IsGun => Kind.BuildingSubType == BuildingCardDefinition.BuildingSubTypeTurret;

        public bool Covers(Post other) =>
            IsGun && !other.IsGun
            && other.Kind.HasCellBetween(other.Card, Card.Location, Math.Max(Kind.InnerRange, 1), Kind.Range);

        /// <summary>Raiders stop at it, or it shoots at them.</summary>
        public bool Meets(IReadOnlyList<GridLocation> way) =>
            Kind.IsHeadquarters || Kind.LiesAlong(way, Card)
            || (IsGun && way.Any(step => Kind.Reaches(Card.Location, step)));
    }
}
