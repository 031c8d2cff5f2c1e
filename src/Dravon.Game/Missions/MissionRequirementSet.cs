namespace Dravon;

/// <summary>What a stage asks of those who attack it.</summary>
/// <param name="lines">Like "barrackRank&gt;=3" or "barrackAttack!=red". One that cannot be read is left out.</param>
public sealed partial class MissionRequirementSet(IEnumerable<string>? lines)
{
    public enum GroupType { Undefined, Profile, Barrack }

    public enum DataType { Undefined, Rank, Rarity, Attack, SquadFID, VIPLevel }

    public enum ComparisionType { Undefined, Equal, NotEqual, EqualOrGreater, EqualOrLess }

    public sealed record SquadMember(MetaCard Card, SquadCardDefinition CardDef);

    public List<RequirementItem> RequirementItems { get; } =
        [.. (lines ?? []).Select(RequirementItem.Create).OfType<RequirementItem>()];

    /// <summary>Those in the bank that the boat would send.</summary>
    public static List<SquadMember> SquadCards(MetaID? barrackID)
    {
        var player = ProfileManager.Instance.Rules;
        List<SquadMember> members = [];
        foreach (var card in BarrackCardDefinition.ActiveBank(player.FindCard(barrackID), player))
        {
            if (player.Definition<SquadCardDefinition>(card) is { } definition)
                members.Add(new SquadMember(card, definition));
        }

        return members;
    }

    /// <summary>The line to show where there are no others.</summary>
    public static (string Text, bool Met) GetEmptyState() => (TextManager.Msg("BARRACKREQUIREMENT_None"), true);

    public bool GetHasRequirements(GroupType group) => Of(group).Any();

    public bool GetAreMet(GroupType group, IReadOnlyList<SquadMember>? members) =>
        Of(group).All(item => item.GetIsMet(members));

    public bool GetAreMet_Profile() => GetAreMet(GroupType.Profile, null);

    public bool GetAreMet_Barrack(IReadOnlyList<SquadMember>? members) => GetAreMet(GroupType.Barrack, members);

    /// <summary>Whether the selected member may join those who are there.</summary>
    public bool GetIsValidBarrackCard(SquadMember? selected, IReadOnlyList<SquadMember>? all) =>
        Of(GroupType.Barrack).All(item => item.GetIsValidBarrackCard(selected, all));

    /// <summary>The lines to show, each with a tick or a cross.</summary>
    public List<(string Text, bool Met)> GetCurrentState(GroupType group, IReadOnlyList<SquadMember>? members) =>
        [.. Of(group).Select(item => (Text: item.GetAsText(), item.GetIsMet(members))).Where(line => line.Text != "")];

    public List<(string Text, bool Met)> GetCurrentState_Profile() => GetCurrentState(GroupType.Profile, null);

    public List<(string Text, bool Met)> GetCurrentState_Barrack(IReadOnlyList<SquadMember>? members) =>
        GetCurrentState(GroupType.Barrack, members);

    /// <returns>What the player still lacks; empty if the button keeps its own text.</returns>
    public string GetMissionButtonText() =>
        Of(GroupType.Profile).FirstOrDefault(item => !item.GetIsMet(null))?.GetMissionButtonText() ?? "";

    IEnumerable<RequirementItem> Of(GroupType group) => RequirementItems.Where(item => item.Group == group);
}

/// <summary>A requirement of the plain form "id:number".</summary>
public sealed class MissionRequirement(string rawRequirement)
{
    public string RawRequirement => rawRequirement;

    public string FriendlyID => Pairs.Name(rawRequirement);

    public int Param => Pairs.Number(rawRequirement);

    public bool Passed { get; set; }
}
