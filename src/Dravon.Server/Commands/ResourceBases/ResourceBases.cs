namespace Dravon.Server;

/// <summary>What the server keeps of a player's resource bases beyond their cards.</summary>
/// <remarks>
/// A base's card has its stage as value, and its occupant as collection: none while the player holds it. Its time stamps
/// say when the occupant moved in and, on a held one, when it is attacked next.
/// </remarks>
public sealed class ResourceBases
{
    /// <summary>Longer than any raid, during which a client sends nothing.</summary>
    static readonly TimeSpan Absence = TimeSpan.FromMinutes(15);

    /// <summary>The friendly id of the base that the player is in, or is attacking.</summary>
    public string? Entered, Attacked;

    /// <summary>The squad has set out against <see cref="Attacked"/>.</summary>
    public bool AttackStarted;

    /// <summary>By base: its land, buildings, obstacles and routes.</summary>
    public Dictionary<string, List<MetaCard>> Islands = [];

    public static bool IsHeld(MetaCard card) => card.Collection is null or [];

    /// <summary>The player's card of the base with this id.</summary>
    public static MetaCard? Find(string? friendlyID, PlayerProfile profile) =>
        friendlyID == null ? null : profile.Context.CardByFriendlyID(CardTypes.RBase, friendlyID);

    public static MetaStageData? StageOf(MetaCard card, PlayerProfile profile) =>
        MissionOf(card, profile)?.GetStage(card.Value);

    /// <summary>
    /// The bases that the player holds send a barge home now and then, as long as docks are free. Whoever has waited
    /// longest comes first, so a base that finds no dock sends its barge when the next is free.
    /// </summary>
    /// <remarks>
    /// A barge brings all that its base has made since the last one, so bases that share the docks lose nothing. Only a
    /// base that has waited for as many voyages as there are docks stops, like a full mine.
    /// </remarks>
    public static void Deliver(PlayerProfile profile)
    {
        var bases = profile.Cards.Where(card => VoyagesDue(card, profile) > 0).OrderBy(LoadingSince).ToList();
        if (bases.Count == 0)
            return;

        var (voyage, mostDrops) = (Voyage(profile), profile.Data.Rules.ResourceBases.MostDrops);
        var docks = mostDrops - profile.Cards.Count(card => card.FID == MiscCards.BaseDrop);
        foreach (var next in bases.TakeWhile(_ => docks > 0))
        {
            var due = VoyagesDue(next, profile);
            next.LastCollectTime = new ServerTime(LoadingSince(next) + (due * voyage));
            if (Cargo(next, Math.Min(due, mostDrops) * voyage, profile) is not { } cargo)
                continue;

            profile.Add(MiscCards.BaseDrop).Rewards = [cargo];
            docks--;
        }

        static DateTime LoadingSince(MetaCard card) => card.LastCollectTime!.Time;
    }

    /// <summary>The player has won the base, and is left in peace there for some days.</summary>
    public static void Capture(MetaCard card, PlayerProfile profile)
    {
        (card.Collection, card.LastCollectTime) = (null, new ServerTime(profile.Now));
        ExpectRaid(card, profile.Now.AddHours(profile.Data.Rules.ResourceBases.HoursOfPeace));
    }

    /// <summary>
    /// Other captains attack the player's bases, each once a day, but never under the player's eyes. How a base has been
    /// arranged decides whether it holds. A long absence counts only from its last days on: the client drops older news
    /// unread, and the base would be gone without a word.
    /// </summary>
    public static void Lose(PlayerProfile profile, DateTime since)
    {
        if (profile.Now - since < Absence)
            return;

        var oldestNews = profile.Present.AddDays(-profile.Data.Tunables.InboxUnreadMessageLifetime / 2);
        var earliest = since > oldestNews ? since : oldestNews;
        foreach (var card in profile.Context.Cards(CardTypes.RBase))
        {
            if (!IsHeld(card) || card.TimeStamps is not [_, { } due] || due.Time > profile.Now)
                continue;

            var (at, holdPercent) = (due.Time > earliest ? due.Time : earliest, HoldPercent(card, profile));
            var (chance, holds) = (profile.NewChance(), true);
            while (at <= profile.Now && (holds = chance.RandomFloat(100) < holdPercent))
                at = at.AddHours(Math.Max(profile.Data.Rules.ResourceBases.HoursBetweenRaids, 1));

            ExpectRaid(card, at);
            Deliver(profile);
            if (holds)
                continue;

            var owner = profile.State<ResourceBases>().Occupy(card, profile, at);
            var news = Inbox.Letter.LostBase(card.FID, owner.Name, profile.MembershipOf(owner)?.CartelName ?? "");
            Inbox.Of(profile).Post(news, profile, at);
        }
    }

    /// <summary>How likely the player's base holds a raid, as it stands now.</summary>
    static double HoldPercent(MetaCard card, PlayerProfile profile)
    {
        if (StageOf(card, profile) is not { } stage)
            return 0;

        var arranged = profile.State<ResourceBases>().Islands.GetValueOrDefault(card.FID);
        return Muster.BaseHoldPercent(arranged ?? stage.BuildIsland(), stage, profile.Context);
    }

    /// <summary>A stranger moves in, with defences that suit the player's headquarters.</summary>
    /// <param name="since">Left out for the present moment.</param>
    public Captain Occupy(MetaCard card, PlayerProfile profile, DateTime? since = null)
    {
        LoadWhatWaits(card, profile);
        var level = profile.Context.GetHQLevel();
        var settled = profile.Context.Cards(CardTypes.RBase).Select(other => other.Collection?.FirstOrDefault()).ToList();
        var stranger = profile.World.Draw(
            level, profile.NewChance(),
            captain => !settled.Contains(captain.ID) && !Rivalry.AreComrades(captain, profile));
        card.Value =
            Math.Max(MissionOf(card, profile)?.Stages.FindLastIndex(stage => stage.SkillLevel <= level) ?? 0, 0);
        card.Collection = [stranger.ID, stranger.Name];
        (card.TimeStamps, card.LastCollectTime) = ([new ServerTime(since ?? profile.Now)], null);
        Islands.Remove(card.FID);
        return stranger;
    }

    /// <summary>The cards of the base's island. They begin as its stage has them.</summary>
    public List<MetaCard> IslandOf(MetaCard card, PlayerProfile profile)
    {
        if (Islands.TryGetValue(card.FID, out var cards))
            return cards;

        if (StageOf(card, profile) is not { } stage)
            return [];

        cards = stage.BuildIsland();
        cards.ForEach(piece => piece.IID = profile.NewID());
        return Islands[card.FID] = cards;
    }

    /// <returns>Null while the player is in none.</returns>
    public List<MetaCard>? EnteredIsland(PlayerProfile profile) =>
        Find(Entered, profile) is { } card && IsHeld(card) ? IslandOf(card, profile) : null;

    public MetaProfilePeek Peek(MetaCard card, PlayerProfile profile)
    {
        var name = card.Collection is [_, var occupant, ..] ? new MetaUTF8String(occupant) : profile.Record.Name;
        var peek = new MetaProfilePeek { Name = name, Troops = [], TroopCount = [] };
        peek.PackCards(IslandOf(card, profile));
        return peek;
    }

    /// <summary>
    /// What the base has made and found no dock for comes with a barge that is there, best with one whose sign tells of it.
    /// </summary>
    static void LoadWhatWaits(MetaCard card, PlayerProfile profile)
    {
        var due = Math.Min(VoyagesDue(card, profile), profile.Data.Rules.ResourceBases.MostDrops);
        if (due <= 0 || Cargo(card, due * Voyage(profile), profile) is not { } cargo)
            return;

        var barge = profile.Cards.Where(moored => moored.FID == MiscCards.BaseDrop)
            .MaxBy(moored => moored.Rewards is [var first, ..] && Pairs.Name(first) == Pairs.Name(cargo));
        barge?.Rewards = [.. CommodityLists.MergeCommoditiesMap([.. barge.Rewards ?? [], cargo])
            .Select(goods => $"{new CommodityAmount(goods.Key, goods.Value)}")];
    }

    static void ExpectRaid(MetaCard card, DateTime at) =>
        card.TimeStamps = [card.TimeStamps?.FirstOrDefault(), new ServerTime(at)];

    static MetaMissionData? MissionOf(MetaCard card, PlayerProfile profile) =>
        profile.Data.Missions.Find(profile.Context.Definition<RBaseCardDefinition>(card)?.BaseHash);

    static TimeSpan Voyage(PlayerProfile profile) =>
        TimeSpan.FromHours(Math.Max(profile.Data.Rules.ResourceBases.DropHours, 1));

    /// <summary>What is attacked sends none until it is known who won.</summary>
    /// <returns>0 for any card that is no held base.</returns>
    static int VoyagesDue(MetaCard card, PlayerProfile profile)
    {
        if (card.LastCollectTime is not { } last || !IsHeld(card)
            || card.TypeIn(profile.Data.Definitions) != CardTypes.RBase)
            return 0;

        var until = card.TimeStamps is [_, { } loss] && loss.Time < profile.Now ? loss.Time : profile.Now;
        return Math.Max((int)((until - last.Time) / Voyage(profile)), 0);
    }

    /// <summary>What the base's buildings make of its own good in such a time: the rate that its screen shows.</summary>
    static string? Cargo(MetaCard card, TimeSpan time, PlayerProfile profile)
    {
        if (profile.Context.Definition<RBaseCardDefinition>(card)?.DisplayResources is not [var good, ..])
            return null;

        var perHour = (StageOf(card, profile)?.Placements ?? [])
            .Select(placed => profile.Data.Definitions.CardDefinition<BuildingCardDefinition>(placed.CardFID))
            .Sum(building => building?.GetProductionCommodity() == good ? building.GetProductionRate() : 0);
        return perHour > 0 ? $"{good}:{(int)(perHour * time.TotalHours)}" : null;
    }
}
