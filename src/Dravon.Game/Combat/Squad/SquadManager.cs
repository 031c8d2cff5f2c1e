namespace Dravon;

/// <summary>Writes the player's squad cards as the cards that spawners understand.</summary>
/// <remarks>The totals describe the squad of the last deck that was built.</remarks>
public sealed class SquadManager : MonoSingletonAuto<SquadManager>
{
    public const int BanksPerBarrack = BarrackCardDefinition.BanksPerBarrack;
    public const int CardsPerBank = BarrackCardDefinition.CardsPerBank;
    public const string SquadDeck = "squad", SidekickDeck = "skick";

    const string DefaultAI = "gs_squad_attacker";
    const int Aggression = 10;

    public DamageElement FirstSquadElement { get; private set; } = DamageElement.Undefined;

    /// <summary>All have weapons of one colour.</summary>
    public bool AllSquadElementMatch { get; private set; }

    public int TotalSquadATK { get; private set; }

    public int TotalSquadHP { get; private set; }

    /// <summary>A key for each member, to be appended to a damage string.</summary>
    public string SquadIDBuffString { get; private set; } = "";

    /// <summary>The boat that every player has from the start.</summary>
    public static string DefaultBarracksID() => "barrackTutorial_0_0";

    public static string BuildEnemyDef(
        int hp, int dps, int dps2, int agg, int arm, int frq, string arch, string ai, IReadOnlyList<string?> weapons)
    {
        if (weapons.Count > 1)
            Log.Info($"Multiple weapons beign added in BuildEnemyDef {weapons.Count}");

        var armed = string.Concat(weapons.Select(weapon => $"|WEP:{weapon}"));
        return $"enemy:{arch}|H:{hp}|DPS:{dps}|DPS2:{dps2}|AGG:{agg}|ARM:{arm}|FRQ:{frq}.0{armed}|AI:{ai}";
    }

    /// <param name="numGold">So many, from the first on, sit on gold squares.</param>
    public List<string> BuildSquadDeck(IReadOnlyList<MetaCard> squadCards, int numGold)
    {
        (TotalSquadATK, TotalSquadHP, SquadIDBuffString) = (0, 0, "");
        (AllSquadElementMatch, FirstSquadElement) = (true, DamageElement.Undefined);
        var healthScale = MissionManager.ActiveMissionInstance is { } mission
            ? TutorialEventManager.Instance.GetActiveTutorialMissionScaling(
                mission.MissionUID, mission.MissionStat.Stage)
            : 1;

        List<string> deck = new(CardsPerBank);
        foreach (var (index, card) in squadCards.Index())
        {
            if (Definition(card.FID) is { } definition)
                deck.Add(Enlist(card, definition, healthScale, gold: index < numGold));
            else
                Log.Error($"{card.FID} is no member of a squad");
        }

        return deck;
    }

    /// <summary>One companion for each member who has any to choose from.</summary>
    public List<string> BuildSideKickDeck(
        IReadOnlyList<MetaCard> squadCards, Dictionary<string, List<string>>? rawDecks) =>
    [
        .. squadCards
            .Select(card => rawDecks?.GetValueOrDefault(Definition(card.FID)?.SidekickDeck ?? ""))
            .Where(deck => deck is { Count: > 0 })
            .Select(deck => deck![Rand.RandomInt(deck.Count)]),
    ];

    /// <summary>Seats a new player's first four members in the default boat.</summary>
    public void ValidateBarracksCards(ServerResponseDel del)
    {
        var profile = ProfileManager.Instance;
        var boat = Array.Find(
            profile.BarrackCards, card => card.FID == DefaultBarracksID() && card.AssignedIIDs is null or []);
        if (boat == null)
        {
            del(false);
        }
        else if (profile.SquadCards is { Length: >= CardsPerBank } squad)
        {
            profile.RequestAttachIIDs(boat.IID, squad.Take(CardsPerBank).Select(card => card.IID), del);
        }
        else
        {
            Log.Error("SQUAD SIZE / DEFAULT BARRACK MISMATCH!");
            del(true);
        }
    }

    static SquadCardDefinition? Definition(string friendlyID) =>
        CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(friendlyID);

    string Enlist(MetaCard card, SquadCardDefinition definition, float healthScale, bool gold)
    {
        var baseDef = Definition(definition.BaseDefinitionFriendlyID);
        var boosts = MetaConstsManager.MetaConsts.SeatBoosts(gold);
        var hp = (int)((int)(healthScale * definition.GetHP(card, baseDef)) * boosts.Health);
        var dps = (int)((int)definition.GetATK(card, baseDef) * boosts.Attack);
        TotalSquadHP += hp;
        TotalSquadATK += dps;
        if (card.FID.Split('_') is [var name, _, ..])
            SquadIDBuffString += $" {name}_ON";

        var element = WeaponDatabase.GetWeaponByID(card.Weapon)?.GetDamageElement();
        if (FirstSquadElement == DamageElement.Undefined)
            FirstSquadElement = element ?? DamageElement.Undefined;
        AllSquadElementMatch &= element == FirstSquadElement;

        var body = EnemyManager.Instance.EnemyDefFromSkinID(definition.SkinID);
        var ai = body?.AiString is { Length: > 0 } own ? own : DefaultAI;
        var line = BuildEnemyDef(hp, dps, dps2: 0, Aggression, arm: 0, frq: 1, body?.FriendlyID ?? "", ai, [card.Weapon]);
        return body?.Equipment is { Length: > 0 } worn ? $"{line}|EQP:{worn}" : line;
    }
}
