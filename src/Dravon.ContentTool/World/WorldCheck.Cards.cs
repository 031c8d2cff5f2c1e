using System.Buffers;
using System.Text.RegularExpressions;

namespace Dravon.ContentTool;

public sealed partial class WorldCheck
{
    /// <summary>Data joins ids with these.</summary>
    static readonly SearchValues<char> JoiningSigns = SearchValues.Create(" :;|&?<");

    [GeneratedRegex(@"^squad\d{4}(_\d+_\d+)?$")]
    internal static partial Regex SquadID { get; }

    void CheckCards()
    {
        ExpectUnique(cards.All.Select(card => card.FriendlyID), CardCatalog.FileName);
        foreach (var card in cards.All)
        {
            CheckIdentity(card);
            CheckChain(card);
            ExpectPrice(card.LevelUpCost, card);
            ExpectAmounts(card.LevelUpReward, card);
            CheckKind(card);
        }

        // Owned cards are found by "begins with" and by "contains".
        CheckBases<BuildingCardDefinition>();
        CheckBases<SquadCardDefinition>();
        CheckBases<AttributeCardDefinition>();
    }

    void CheckIdentity(CardDefinition card)
    {
        var type = card.GetType().Name.Replace(nameof(CardDefinition), "").ToLowerInvariant();
        Expect(card.CardType == type, card, $"its cardType must be \"{type}\"");
        Expect(card.FriendlyID.HasPrefix(type), card, $"its id must begin with \"{type}\"");
        Expect(!card.FriendlyID.ContainsAny(JoiningSigns), card, "its id holds a blank or a sign that joins ids");
    }

    void CheckChain(CardDefinition card)
    {
        if (card.LevelUpID is not { Length: > 0 } next || next == PlacementCardDefinition.Cleared)
            return;

        Expect(cards.CardDefinition(next)?.GetType() == card.GetType(), card, $"its list has no \"{next}\"");
        ExpectOwn(next, card);

        HashSet<CardDefinition> seen = [];
        Expect(
            cards.Chain(card).All(seen.Add) || WaitingCards.Contains(card.FriendlyID),
            card,
            "its levels run in a circle");
    }

    /// <summary>A copied row may still name the base or the next level of the card that it was copied from.</summary>
    void ExpectOwn(string? id, CardDefinition card) => Expect(
        id == null || FriendlyIDs.Base(id) == FriendlyIDs.Base(card.FriendlyID),
        card,
        $"\"{id}\" belongs to another card");

    void CheckBases<T>() where T : CardDefinition
    {
        var bases = cards.CardDefinitions<T>().Select(card => FriendlyIDs.Base(card.FriendlyID)).Distinct().ToList();
        foreach (var part in bases)
        {
            var whole = bases.Find(other => other != part && other.Contains(part));
            Expect(whole == null, part, $"its id is part of \"{whole}\"");
        }
    }

    void CheckKind(CardDefinition card)
    {
        switch (card)
        {
            case BuildingCardDefinition building:
                CheckBuilding(building);
                break;
            case SquadCardDefinition member:
                CheckMember(member);
                break;
            case AttributeCardDefinition attribute:
                CheckAttribute(attribute);
                break;
            case BarrackCardDefinition barrack:
                Expect(barrack.Level > 0 || barrack.BaseID == card.FriendlyID, card, "level 0 must be the base itself");
                ExpectCards([barrack.BaseID ?? ""], card);
                ExpectPrice(barrack.GoldSquareCosts, card);
                break;
            case PlacementCardDefinition obstacle:
                ExpectCards([obstacle.BaseID ?? ""], card);
                ExpectAmounts([.. obstacle.RemoveCost ?? [], .. obstacle.RemoveReward ?? []], card);
                break;
            case MiscCardDefinition misc:
                ExpectAmounts(misc.SellReward, card);
                break;
            case CollectionCardDefinition collection:
                ExpectCards(collection.CollectionIDs, card);
                ExpectAmounts(collection.CollectionRewards, card);
                break;
        }
    }

    void CheckBuilding(BuildingCardDefinition building)
    {
        ExpectCards(building.BaseID == null ? [$"{building}_0", $"{building}_1"] : [building.BaseID], building);
        ExpectOwn(building.BaseID, building);
        Expect(
            building.Layout is [-1, ..] and { Length: 1 or 3 or 7 },
            building,
            "its layout must be -1 and 0, 2 or 6 steps");
        Expect(building.GetDamageElement() != DamageElement.Undefined, building, "its element is none of the five");
        Expect(building.BaseID == null || building.HitPoints > 0, building, "it has no hit points");
        ExpectAmounts(building.Storage, building);
        Expect(
            building.NextLevelDefinition() is not { Storage: var next }
                || Array.TrueForAll(building.Storage, store => Array.Exists(
                    next, other => other.Commodity == store.Commodity && other.Amount >= store.Amount)),
            building,
            "its next level stores less");
        ExpectPrice(building.BoostShuffleCost, building);
        ExpectPrice(building.OverloadCost, building);
        ExpectRequirements(building.Requirements, building);
        Expect(
            building is not { Level: 0, BaseID: not null, FirstAllowedAt: { } hqLevel }
                || Math.Max(building.GetRequirementValue(BuildingCardDefinition.Headquarters), 1) == hqLevel,
            building,
            "it must require the level of the headquarters at which its buildingLimit begins");
        ExpectBuffs(building.Boosts.Select(boost => boost.Buff), building);
        ExpectCards(
            [
                .. building.DefaultAttributes() ?? [],
                .. building.ValidAttributes() ?? [],
                .. building.LoadableAttributes(),
            ],
            building);
        ExpectTexts([building.Name, building.SubName, building.Description], building);
        if (building.BaseID != null)
            return;

        foreach (var load in (building.ValidAttributes() ?? []).Select(FriendlyIDs.WithoutLevel).Distinct())
            ExpectTexts([$"CTITLE_{load}", $"CDESC_{load}"], building);
    }

    void CheckMember(SquadCardDefinition member)
    {
        Expect(SquadID.IsMatch(member.FriendlyID), member, "its id must be \"squad\", four digits, rank and level");
        ExpectAmounts(member.SellReward, member);
        ExpectPrice(member.PrestigeCost, member);
        ExpectPrice(member.TransmuteCost, member);
        ExpectOwn(member.BaseID, member);
        ExpectCards([member.BaseID ?? "", member.PrestigeID ?? "", Pairs.Name(member.TransmuteID ?? "")], member);
        if (member.BaseID != null)
        {
            var costsMedals = member.LevelUpCost is [var cost] && cost.Commodity.HasPrefix("commodityMedal");
            Expect(member.Next == null || costsMedals, member, "a level must cost exactly one kind of medal");
            Expect(!member.IsLastStepBeforeTopRank || member.PrestigeID != null, member, "it must offer prestige");
            return;
        }

        Expect(
            member is { InitialHitPoints: [> 0, ..], InitialAttackPoints: [> 0, ..] },
            member,
            "it needs health and attack");
        Expect(tunables.SquadGroupList.Contains(member.GroupName), member, "its group is not in squadGroupList");
        ExpectBuffs(member.ValidBuffs, member);
        ExpectTexts([$"CTITLE_{member}", $"CBODY_{member}", $"CNUMBER_{member}"], member);
        Expect(cards.GetRarity(member.FriendlyID, fallback: 0) > 0, member, $"there is no rarity \"{member.Rarity}\"");
        Expect(
            member.PackGroup == null || rules.PackOdds.Any(pack => pack.DrawsFrom == member.PackGroup),
            member,
            $"no pack draws from the packGroup \"{member.PackGroup}\"");
    }

    void CheckAttribute(AttributeCardDefinition attribute)
    {
        Expect(attribute.FriendlyID.Count('_') <= 1, attribute, "its base id holds a \"_\"");
        ExpectPrice(attribute.Costs, attribute);
        ExpectRequirements(attribute.Requirements, attribute);
        ExpectCards([attribute.BuildingProxy ?? ""], attribute);
        ExpectCards(attribute.CreateRequirement?.Where(needed => !needed.HasPrefix("heroLevel_")), attribute);
        ExpectTexts([attribute.CardText], attribute);
        if (attribute.Buff is not { Length: > 0 } id)
            return;

        ExpectBuffs([id], attribute);
        Expect(
            attribute.BuffValues?.Length == buffs.Find(id)?.Values?.Length,
            attribute,
            "it needs one value for each of its buff's");
    }

    void ExpectRequirements(string[]? requirements, object where)
    {
        foreach (var requirement in requirements ?? [])
        {
            var isSound = Pairs.TryParse(requirement, out var name, out var level)
                && (name == "heroLevel" || IsCard($"{name}_{level}"));
            Expect(isSound, where, $"\"{requirement}\" names no level of a building or of the captain");
        }
    }
}
