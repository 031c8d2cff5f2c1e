using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>How a mission went. Arrays by colour run red, green, blue, yellow, purple, unlike the elements.</summary>
public sealed class MetaEndMissionData
{
    /// <summary>The mission was won.</summary>
    [JsonPropertyName("w")]
    public bool W;

    /// <summary>Percent destroyed at the end.</summary>
    [JsonPropertyName("pw")]
    public int Pw;

    /// <summary>Damage dealt to the raid boss.</summary>
    [JsonPropertyName("d")]
    public int D;

    [JsonPropertyName("t")]
    public int T;

    /// <summary>Troops killed, for each troop attribute of the island in its order.</summary>
    [JsonPropertyName("tk")]
    public int[]? Tk;

    /// <summary>The column of each building that was hit or used ammunition.</summary>
    [JsonPropertyName("x")]
    public int[]? X;

    /// <summary>The row of each.</summary>
    [JsonPropertyName("y")]
    public int[]? Y;

    /// <summary>The percent of damage of each.</summary>
    [JsonPropertyName("p")]
    public int[]? P;

    /// <summary>The percent of ammunition of each; -1 where none was noted.</summary>
    [JsonPropertyName("a")]
    public int[]? A;

    /// <summary>Percent of damage of the headquarters.</summary>
    [JsonPropertyName("h")]
    public int H;

    /// <summary>Percent destroyed overall.</summary>
    [JsonPropertyName("o")]
    public int O;

    /// <summary>The raw index of the pier at which the squad landed.</summary>
    [JsonPropertyName("i")]
    public int I;

    /// <summary>Medals by colour.</summary>
    [JsonPropertyName("m")]
    public long[]? M;

    /// <summary>Kill points of the mech, if the headquarters fell.</summary>
    [JsonPropertyName("kh")]
    public long Kh;

    /// <summary>Buildings destroyed by colour.</summary>
    [JsonPropertyName("kb")]
    public long[]? Kb;

    /// <summary>Troops killed by colour.</summary>
    [JsonPropertyName("kt")]
    public long[]? Kt;

    /// <summary>Damage to buildings by colour.</summary>
    [JsonPropertyName("db")]
    public long[]? Db;

    /// <summary>Damage to troops by colour.</summary>
    [JsonPropertyName("dt")]
    public long[]? Dt;

    /// <summary>Damage to the mech by colour.</summary>
    [JsonPropertyName("dh")]
    public long[]? Dh;
}
