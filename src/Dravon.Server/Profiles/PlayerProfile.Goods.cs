namespace Dravon.Server;

public sealed partial class PlayerProfile
{
    const int MostDuplicates = 100;

    /// <summary>A gift of stored goods is at least this part of what their store holds.</summary>
    const int LeastGift = 200;

    /// <summary>This player as the shared rules see them.</summary>
    public RuleContext Context => field ??= new Rules(this);

    /// <summary>
    /// Takes the whole price or nothing. Gold, oil, elixir and medals that are lacking are paid in gems.
    /// </summary>
    public bool Pay(params IEnumerable<CommodityAmount> price) => Pay(price, out _);

    /// <inheritdoc cref="Pay(IEnumerable{CommodityAmount})"/>
    /// <param name="due">What it takes of each commodity.</param>
    public bool Pay(IEnumerable<CommodityAmount> price, out Dictionary<string, int> due)
    {
        due = [];
        var gems = 0;
        var totals = price.AggregateBy(part => part.Commodity, 0, (sum, part) => sum + part.Amount);
        foreach (var (commodity, amount) in totals)
        {
            var lacking = GemPrices.CanBuy(commodity, Data.Tunables) ? amount - Context.Commodity(commodity) : 0;
            due[commodity] = amount - Math.Max(lacking, 0);
            if (lacking > 0)
                gems += GemPrices.OfShortfall(commodity, lacking, Data.Tunables);
        }

        due[Commodities.Gem] = due.GetValueOrDefault(Commodities.Gem) + gems;
        if (due.Any(part => part.Value > Context.Commodity(part.Key)))
            return false;

        foreach (var (commodity, amount) in due)
        {
            if (amount <= 0 || FindByFID(commodity) is not { } card)
                continue;

            card.Value -= amount;
            CountUse(card, amount);
        }

        return true;
    }

    /// <summary>Undoes a payment. It no longer counts as spent, or paying and undoing by turns would win events.</summary>
    public void PayBack(Dictionary<string, int> paid)
    {
        foreach (var (commodity, amount) in paid)
        {
            if (FindByFID(commodity) is not { } card)
                continue;

            card.Value = Sum(card.Value, amount);
            CountUse(card, -amount);
        }
    }

    /// <summary>Gives goods whether or not the stores have room, as prizes and gifts do.</summary>
    public void Give(string commodity, int amount, Source source = Source.Other)
    {
        if (amount <= 0)
            return;

        var card = Card(commodity);
        card.Value = Sum(card.Value, amount);
        CountGain(card, amount, source);
    }

    /// <summary>Takes goods away without counting them as spent.</summary>
    /// <returns>How much of it there was.</returns>
    public int Lose(string commodity, int amount)
    {
        var lost = Math.Clamp(amount, 0, Context.Commodity(commodity));
        FindByFID(commodity)?.Value -= lost;
        return lost;
    }

    /// <summary>Gives as much as the stores have room for, as production does.</summary>
    /// <returns>What was given.</returns>
    public int Stow(string commodity, int amount, Source source)
    {
        var room = Context.StorageCapacity(commodity) - Context.Commodity(commodity);
        var stowed = Math.Max(Math.Min(amount, room ?? amount), 0);
        Give(commodity, stowed, source);
        return stowed;
    }

    /// <summary>
    /// The same for what a raid has taken. The rest is lost, but counts too: full stores hold up no task of an event.
    /// </summary>
    public int StowLoot(string commodity, int amount, Source source)
    {
        var stowed = Stow(commodity, amount, source);
        if (stowed < amount)
            CountGain(Card(commodity), amount - stowed, source);
        return stowed;
    }

    /// <summary>Gives what reward texts name: "commodity:amount", a pack, or the id of any other card.</summary>
    /// <returns>What it came to: the member in place of a pack, medals in place of one whom the player has.</returns>
    public List<string> Grant(IEnumerable<string>? rewards, Source source = Source.Other) => Grant(rewards, [], source);

    /// <inheritdoc cref="Grant(IEnumerable{string}?, Source)"/>
    /// <param name="doubles">Gets for each part of the result the member whom the player had already, or "".</param>
    public List<string> Grant(IEnumerable<string>? rewards, List<string> doubles, Source source = Source.Other)
    {
        List<string> granted = [];
        foreach (var reward in rewards ?? [])
        {
            var id = Pairs.Name(reward);
            var definition = Data.Definitions.CardDefinition(id)
                ?? Data.Rules.FindPack(id)?.Draw(Data.Definitions, NewChance());
            var hasCount = Pairs.TryParse(reward, out _, out var count);
            switch (definition)
            {
                case null:
                    Log.Error($"Server: the reward \"{reward}\" names no card and no pack");
                    break;
                case CommodityCardDefinition:
                    Give(id, hasCount ? count : 1, source);
                    granted.Add(hasCount ? reward : $"{id}:1");
                    break;
                case SquadCardDefinition member:
                    // A count says how many duplicates come with the card.
                    for (var copy = 0; copy <= Math.Clamp(count, 0, MostDuplicates); copy++)
                    {
                        granted.Add(GrantMember(member, source));
                        doubles.Add(Commodities.IsCommodity(granted[^1]) ? member.FriendlyID : "");
                    }

                    break;
                case AttributeCardDefinition attribute:
                    GrantAttribute(attribute);
                    granted.Add(id);
                    break;
                default:
                    granted.Add(Add(id).FID);
                    break;
            }

            while (doubles.Count < granted.Count)
                doubles.Add("");
        }

        return granted;
    }

    /// <summary>Of a gift that recurs, the amount of stored goods is for each level of the Town Hut.</summary>
    public string SizedGift(string reward) =>
        CommodityAmount.Parse(reward) is { Amount: > 0 } goods && Context.StorageCapacity(goods.Commodity) is { } room
            ? $"{goods with { Amount = Math.Max(goods.Amount * Context.GetHQLevel(), room / LeastGift) }}"
            : reward;

    /// <summary>What is earned by building, research and raids brings more experience with the members' stars.</summary>
    public string WithExperienceBoost(string reward) =>
        Pairs.TryParse(reward, out var commodity, out var amount) && commodity == Commodities.XP
            ? $"{commodity}:{Context.ModifyDown(amount, Stats.XPBoost)}"
            : reward;

    /// <summary>A player has one card of each attribute, and a reward never lowers it.</summary>
    public void GrantAttribute(AttributeCardDefinition attribute)
    {
        var card = FindByFID(attribute.FriendlyID)
            ?? AttributeCardDefinition.GetCard(FriendlyIDs.Base(attribute.FriendlyID), Context);
        if (card == null)
            Add(attribute.FriendlyID);
        else if (Context.Definition<AttributeCardDefinition>(card)?.Level < attribute.Level)
            card.FID = attribute.FriendlyID;
    }

    /// <summary>Counts one reward clip against today's allowance, which the timer commodity keeps.</summary>
    /// <returns>False if none is left.</returns>
    public bool UseClip(string timerCommodity)
    {
        var timer = Card(timerCommodity);
        var left = timer is { TS: [{ } day, ..], AA: [var clips, ..] } && day.Time == Now.Date
            ? clips
            : Data.Rules.ClipsPerDay;
        (timer.Value, timer.TS, timer.AA) = (1, [new ServerTime(Now.Date)], [Math.Max(left - 1, 0)]);
        return left > 0;
    }

    /// <summary>The same for a clip whose reward waits for the next raid. A second one meanwhile does not count.</summary>
    public bool EarnByClip(string timerCommodity)
    {
        if (ClipRule.RewardWaits(timerCommodity, Context))
            return true;
        if (!UseClip(timerCommodity))
            return false;

        var timer = Card(timerCommodity);
        timer.AA = [.. timer.AA!, 1];
        return true;
    }

    /// <summary>Uses up what such a clip has earned.</summary>
    public void SpendClip(string timerCommodity)
    {
        if (ClipRule.RewardWaits(timerCommodity, Context))
            Card(timerCommodity).AA = Card(timerCommodity).AA![..1];
    }

    string GrantMember(SquadCardDefinition member, Source source)
    {
        if (SquadCardDefinition.GetOwnedCard(member.FriendlyID, Context) == null)
            return Add(new MetaCard { FID = member.FriendlyID, Buffs = [] }).FID;

        var medals = DoubleRule.Medals(member, Context);
        Give(medals.Commodity, medals.Amount, source);
        return $"{medals}";
    }

    sealed class Rules(PlayerProfile player) : RuleContext
    {
        public override CardCatalog Definitions => player.Data.Definitions;

        public override BuffCatalog BuffDefinitions => player.Data.Buffs;

        public override MetaConsts Tunables => player.Data.Tunables;

        public override IReadOnlyList<MetaCard> Owned => player.Cards;

        public override Profile Profile => player.Record;

        public override IReadOnlyList<MetaMissionStat> MissionStats => player.MissionStats;

        public override DateTime Now => player.Now;

        public override MetaCard? FindCard(MetaID? id) => id == null ? null : player.Find(id);
    }
}
