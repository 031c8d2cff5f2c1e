namespace Dravon.Cards;

public partial class MetaCard
{
    /// <summary>All that the card's type gives a meaning to, a line each, for the log.</summary>
    public string ToString(RuleContext player)
    {
        IEnumerable<string> lines = TypeIn(player.Definitions) switch
        {
            CardTypes.Commodity => [$"Value = {V}", .. ProductionLines("ValueExtra", player)],
            CardTypes.Booster => [$"Value = {V}"],
            CardTypes.Squad => SquadLines(player),
            CardTypes.Placement => X == null ? [] : [$"X:{GridX} Y:{GridY} A:{GridA}"],
            CardTypes.Building => BuildingLines(player),
            CardTypes.HeroItem => [.. TimerLines(player), .. (X ?? []).Zip(Y ?? [], (x, y) => $"X:{x} Y:{y}")],
            CardTypes.Barrack => BarrackLines(player),
            CardTypes.Collection => [.. Listed("Collection", C), .. Listed("Collected Ranks", CR), .. RewardLines()],
            var type => [$"Type {type}"],
        };
        return ToString() + string.Concat(lines.Select(line => line + "\n"));
    }

    static IEnumerable<string> Listed<T>(string title, IEnumerable<T>? entries) =>
        entries == null ? [] : [title, .. entries.Select(entry => $"{entry}")];

    IEnumerable<string> RewardLines() => Listed("Rewards", R?.Select(reward => $"R:{reward}"));

    IEnumerable<string> TimerLines(RuleContext player) =>
        T == null ? [] : [$"Time till upgrade = {TimeTillUpgrade(player)}"];

    IEnumerable<string> ProductionLines(string label, RuleContext player) =>
        Production(player.Definitions) == null ? [] : [$"{label} = {ProductionValue(player)}"];

    IEnumerable<string> SquadLines(RuleContext player) =>
    [
        $"Weapon = {WeaponIn(player.Definitions)}",
        $"Skill = {SkillIn(player.Definitions)}",
        $"Prestiged = {P}",
        $"Time till upgrade = {TimeTillUpgrade(player)}",
        .. Enumerable.Range(0, BuffCount).Select(i => $"Buff = {Buff(i, player.Definitions)}"),
        $"Buff spins = {S}",
    ];

    List<string> BuildingLines(RuleContext player)
    {
        List<string> lines = [.. ProductionLines("To collect", player), .. TimerLines(player), .. RewardLines()];
        if (TS is [{ } boostEnd, ..] && boostEnd.Time > player.Now)
            lines.Add($"Boosted for {(boostEnd.Time - player.Now).TotalMinutes:n2} minutes");

        var slots = AF?.Select((id, slot) => slot < AA?.Length ? $"{id} : {AA[slot]}" : $"{id} : ????");
        lines.AddRange(Listed("Assigned FID", slots ?? AA?.Select(ammo => $"null : {ammo}")));
        return lines;
    }

    IEnumerable<string> BarrackLines(RuleContext player) =>
    [
        .. Listed("Assigned", AI?.Select(id => player.FindCard(id)?.FID ?? "Missing assigned card")),
        .. (TS ?? []).Take(1).Select(time => $"{time}"),
        $"Gold squares {First(U)}",
    ];
}
