using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>One league. Only the server puts a player into it.</summary>
public sealed class LeagueInfo
{
    /// <summary>For those who edit the file; players see a translated one.</summary>
    public string Name = "";

    /// <summary>In trophies; a negative maximum is none.</summary>
    public int Min, Max, Demotion, Promotion;

    /// <summary>What a won raid brings on top of its loot.</summary>
    public int WinGold, WinElixer, WinOil;

    public string[] WinFromStars = [];

    /// <summary>The first entry is the price of finding an opponent.</summary>
    [JsonPropertyName("PvPCost")] public CommodityAmount[] PvPCost = [];

    public int BonusOf(string commodity) => commodity switch
    {
        Commodities.Gold => WinGold,
        Commodities.Elixir => WinElixer,
        Commodities.Oil => WinOil,
        _ => 0,
    };
}
