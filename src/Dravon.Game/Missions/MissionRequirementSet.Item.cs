/*
 * Reads one requirement from a line of text, tests a squad or a single card against it, and puts
 * it into words. Create takes the comparison from the end of the key and the type from its start.
 * GetIsMet judges the whole squad and GetIsValidBarrackCard a card being chosen; both leave the
 * test of a member to Passes, which ends in Compare or Matches. The text methods build their
 * message keys from the type and the comparison.
 */
namespace Dravon;

public sealed partial class MissionRequirementSet
{
    /// <summary>One requirement. Of its three values only the one for its type is set.</summary>
    public sealed record RequirementItem(GroupType Group, DataType Type, ComparisionType Comparision)
    {
        const string KeyPrefix = "BARRACKREQUIREMENT_";

        /// <summary>The start of a member's friendly id.</summary>
        public string ValueText { get; init; } = "";

        /// <summary>Also a <see cref="CardRarity"/>.</summary>
        public int ValueRankOrVIPLevel { get; init; }

        public DamageElement ValueAttackType { get; init; } = DamageElement.Undefined;

        /// <summary>
        /// Colours and members have no order, so they can only be asked for with these two
        /// comparisons.
        /// </summary>
        bool IsEquality => Comparision is ComparisionType.Equal or ComparisionType.NotEqual;

        static CardDefinitionManager Definitions => CardDefinitionManager.Instance;

        /// <returns>Null for a line that is no requirement.</returns>
        public static RequirementItem? Create(string line)
        {
            // Exactly one equals sign is allowed. "barrackRank>=3" splits into "barrackRank>" and
            // "3", which leaves the sign of the comparison at the end of the key.
            if (line.Split('=', StringSplitOptions.TrimEntries) is not [var key, var value])
                return null;

            // A template whose type is still undefined; the branches below copy it with their type
            // and value. A key without a sign, as in "barrackRank=3", means Equal.
            var item = new RequirementItem(GroupType.Barrack, DataType.Undefined, key.LastOrDefault() switch
            {
                '>' => ComparisionType.EqualOrGreater,
                '<' => ComparisionType.EqualOrLess,
                '!' => ComparisionType.NotEqual,
                _ => ComparisionType.Equal,
            });

            // Only the start of the key is compared, because its end may carry the sign. A value
            // that is no whole number falls through and ends as null.
            if (key.HasPrefix("barrackRank") && int.TryParse(value, out var rank))
                return item with { Type = DataType.Rank, ValueRankOrVIPLevel = rank };
            if (key.HasPrefix("barrackRarity") && EnumHelper.Contains<CardRarity>(value))
                return item with { Type = DataType.Rarity, ValueRankOrVIPLevel = (int)Enum.Parse<CardRarity>(value) };
            // From here on a key with '>' or '<' is refused.
            if (!item.IsEquality)
                return null;

            // An unknown colour name gives Undefined, so the line is refused instead of becoming a
            // requirement that asks for no real colour.
            if (key.HasPrefix("barrackAttack")
                && DamageElementNames.FromName(value.ToUpperInvariant()) is not DamageElement.Undefined and var colour)
                return item with { Type = DataType.Attack, ValueAttackType = colour };
            if (key.HasPrefix("barrackContains") && Definitions.CardDefinition<SquadCardDefinition>(value) != null)
                return item with { Type = DataType.SquadFID, ValueText = value };
            return null;
        }

        /// <summary>An empty squad meets nothing that is asked of a squad.</summary>
        public bool GetIsMet(IReadOnlyList<SquadMember>? members)
        {
            // This asks about the player, not the squad, so it comes before the check for an empty
            // squad.
            if (Type == DataType.VIPLevel)
            {
                VIPManager.Instance.GetPlayerVIPStatus(out var level);
                return Compare(level, ValueRankOrVIPLevel);
            }

            // Needed because All is true for an empty list.
            if (members is null or [])
                return false;
            // One fitting member is enough for "contains"; anything else must hold for all. With
            // ranks 3 and 5, a rank of at least 4 is not met. "Does not contain" likewise needs
            // every member to differ.
            return Type == DataType.SquadFID && Comparision == ComparisionType.Equal
                ? members.Any(Passes)
                : members.All(Passes);
        }

        /// <summary>
        /// With no card selected, rank, rarity and colour raise no objection. For a wanted member,
        /// any card is valid once the squad has that member; until then the selected card must be
        /// the one. Types that do not depend on cards accept all.
        /// </summary>
        public bool GetIsValidBarrackCard(SquadMember? selected, IReadOnlyList<SquadMember>? all) => Type switch
        {
            DataType.Rank or DataType.Rarity => selected == null || Passes(selected),
            DataType.Attack => selected == null || !IsEquality || Passes(selected),
            DataType.SquadFID when IsEquality =>
                (Comparision == ComparisionType.Equal ? all?.Any(Passes) : all?.All(Passes)) == true
                || (selected != null && Passes(selected)),
            _ => true,
        };

        /// <returns>Empty if there is nothing to say.</returns>
        public string GetAsText() => Type switch
        {
            DataType.Rank => Text(ValueRankOrVIPLevel.ToString()),
            DataType.Rarity => Text(((CardRarity)ValueRankOrVIPLevel).ToString()),
            DataType.Attack when IsEquality => Text(TextManager.Msg($"{KeyPrefix}AttackColour_{ValueAttackType}")),
            DataType.SquadFID when IsEquality => MemberText(),
            DataType.VIPLevel => Text(MenuMode_Helpers.FormatNumber(ValueRankOrVIPLevel)),
            _ => "",
        };

        public string GetMissionButtonText() => Type == DataType.VIPLevel
            ? TextManager.Msg(
                $"{KeyPrefix}VIPLevel_ButtonText", ("<VALUE>", MenuMode_Helpers.FormatNumber(ValueRankOrVIPLevel)))
            : "";

        /// <summary>
        /// The enum names are part of the key, as in "BARRACKREQUIREMENT_Rank_EqualOrGreater", so
        /// renaming an enum member also changes which message is looked up.
        /// </summary>
        string Text(string value) => TextManager.Msg($"{KeyPrefix}{Type}_{Comparision}", ("<VALUE>", value));

        /// <summary>
        /// ValueText may fit several definitions; the first with a BaseID supplies name and number.
        /// If none fits, the pattern fails on null and the text is empty.
        /// </summary>
        string MemberText() => Definitions.CardDefinitions<SquadCardDefinition>()
            .FirstOrDefault(member => member.BaseID is { Length: > 0 } && member.FriendlyID.HasPrefix(ValueText))
            is { BaseID: var id }
            ? TextManager.Msg(
                $"{KeyPrefix}Contains_{Comparision}",
                ("<NAME>", CardDefinitionManager.TitleOf(id)),
                ("<NUMBER>", TextManager.Msg($"CNUMBER_{id}")))
            : "";

        /// <summary>
        /// An undefined type passes no member, so GetIsMet is false for it. The switch has no
        /// default: a new DataType needs an arm here, or it throws at run time.
        /// </summary>
        bool Passes(SquadMember member) => Type switch
        {
            DataType.Rank => Compare(member.CardDef.Rank, ValueRankOrVIPLevel),
            DataType.Rarity =>
                Compare((int)Definitions.GetRarity(member.Card.FID, CardRarity.Common), ValueRankOrVIPLevel),
            DataType.Attack => Matches(MenuMode_Helpers.GetWeaponDamageType(member.Card.Weapon) == ValueAttackType),
            DataType.SquadFID => Matches(member.CardDef.FriendlyID.HasPrefix(ValueText)),
            DataType.Undefined or DataType.VIPLevel => false,
        };

        /// <summary>
        /// True when sameness is what was asked for: a different value passes NotEqual, since false
        /// == false. Comparisons by order give false.
        /// </summary>
        bool Matches(bool same) => IsEquality && same == (Comparision == ComparisionType.Equal);

        /// <summary>
        /// Both bounds include the value asked for: 4 passes "at least 4" and "at most 4".
        /// </summary>
        bool Compare(int value, int asked) => Comparision switch
        {
            ComparisionType.EqualOrGreater => value >= asked,
            ComparisionType.EqualOrLess => value <= asked,
            _ => Matches(value == asked),
        };
    }
}
