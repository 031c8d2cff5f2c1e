namespace Dravon.Cards;

/// <summary>What the captains of one strength have, whom the server invents.</summary>
public sealed record Opponent(int Strength, int HqLevel, int Captain, int Trophies)
{
    public const string FileName = "Opponents.JSON";

    /// <summary>
    /// The hit points that a fair player's squad should bring, all members together. 0 for a captain who meets whoever
    /// has a headquarters of this strength.
    /// </summary>
    public int SquadHealth { get; init; }

    /// <summary>The open segments.</summary>
    public int[] Land { get; init; } = [];

    /// <summary>The trophies at stake in a raid from the best pier.</summary>
    public int Win { get; init; }

    public int Lose { get; init; }

    /// <summary>What their stores yield on an average day, each "commodity:amount".</summary>
    public string[] Loot { get; init; } = [];

    /// <summary>Each captain has one of them, so a strength that lasts long for the player has several.</summary>
    public OpponentIsland[] Islands { get; init; } = [];
}

/// <summary>A base on the ground of the home island.</summary>
public sealed record OpponentIsland
{
    /// <summary>Each "id:column:row:angle", and after more colons the guns and machines in its slots.</summary>
    public string[] Buildings { get; init; } = [];

    /// <summary>The guards in the headquarters, one by one.</summary>
    public string[] Troops { get; init; } = [];

    /// <summary>By pier, "column:row" of each cell of the way to the headquarters.</summary>
    public Dictionary<int, string[]> Paths { get; init; } = [];

    /// <summary>New cards, without ids.</summary>
    public MetaCard[] BuildingCards() => Array.ConvertAll(Buildings, building =>
    {
        var parts = building.Split(':');
        var (column, row, angle) = (int.Parse(parts[1]), int.Parse(parts[2]), int.Parse(parts[3]));
        var card = new MetaCard { FID = parts[0], X = [column], Y = [row], A = [angle], G = [0] };
        if (parts[4..] is [_, ..] loaded)
            (card.AF, card.AA) = (loaded, Array.ConvertAll(loaded, _ => BuildingAmmo.Full));
        return card;
    });

    public List<GridLocation> WayFrom(int pier) =>
        [.. (Paths.GetValueOrDefault(pier) ?? []).Select(GridLocation.ParseColumnFirst)];
}
