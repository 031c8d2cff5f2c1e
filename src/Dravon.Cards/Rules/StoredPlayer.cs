namespace Dravon.Cards;

/// <summary>
/// A player made of a plain list of cards, at one moment. Rules see every change of the cards at once.
/// </summary>
public sealed class StoredPlayer(
    CardCatalog definitions,
    BuffCatalog buffs,
    MetaConsts tunables,
    IReadOnlyList<MetaCard> cards,
    DateTime now,
    Profile? profile = null,
    IReadOnlyList<MetaMissionStat>? missionStats = null) : RuleContext
{
    public override CardCatalog Definitions => definitions;

    public override BuffCatalog BuffDefinitions => buffs;

    public override MetaConsts Tunables => tunables;

    public override IReadOnlyList<MetaCard> Owned => cards;

    public override DateTime Now => now;

    public override Profile Profile { get; } = profile ?? new Profile();

    public override IReadOnlyList<MetaMissionStat> MissionStats => missionStats ?? [];
}
