using System.Diagnostics.CodeAnalysis;

namespace Dravon.Cards;

/// <summary>A reward text taken apart: one named card with its count, or any card of a rarity or colour.</summary>
public sealed class FriendlyIDData
{
    public enum CardType
    {
        Friendly,
        Rarity,
        Colour,
    }

    const string NamedForm = "CardFID:";

    public CardType Type;
    public bool IsGuaranteed;

    /// <summary>The friendly id of a squad with a count; of anything else the whole text.</summary>
    public string CardID = "";

    /// <summary>-1 when the count is a text.</summary>
    public int CardCount;

    public int CardDuplicates;
    public string CardCountAsString = "";
    public CardRarity CardRarity;
    public DamageElement CardColour = DamageElement.Undefined;

    readonly string originalFID = "";

    public FriendlyIDData(string fid, bool guaranteed = true)
    {
        originalFID = fid;
        IsGuaranteed = guaranteed;
        Decompose();
    }

    public FriendlyIDData(CardRarity rarity, string count) =>
        (Type, CardRarity, CardCountAsString) = (CardType.Rarity, rarity, count);

    public FriendlyIDData(DamageElement colour, string count) =>
        (Type, CardColour, CardCountAsString) = (CardType.Colour, colour, count);

    /// <summary>Reads "CardRarity:Epic:3", "CardColour:Red:3" and "CardFID:" before a plain reward.</summary>
    public static bool DecodeCustomCard(string? text, [NotNullWhen(true)] out FriendlyIDData? data)
    {
        data = text?.Split(':') switch
        {
            ["CardRarity", var name, var count] when RarityNamed(name) is { } rarity => new(rarity, count),
            ["CardColour", var word, var count] when DamageElementNames.FromWord(word) is >= 0 and var colour =>
                new(colour, count),
            ["CardFID", _, ..] => new FriendlyIDData(text[NamedForm.Length..]),
            _ => null,
        };
        return data != null;
    }

    public void Decompose()
    {
        (CardID, CardCount, CardDuplicates) = (originalFID, 1, 0);

        // The content check makes sure that squads, and only they, have such ids.
        if (originalFID.Split(':') is not [var id, var count] || !id.HasPrefix(CardTypes.Squad))
            return;

        CardID = id;
        if (int.TryParse(count, out CardDuplicates))
            CardCount = CardDuplicates + 1;
        else
            (CardCount, CardCountAsString) = (-1, count);
    }

    public bool GetCommodityValue(out string commodity, out int amount)
    {
        (commodity, amount) = ("", 0);
        if (!Commodities.IsCommodity(CardID) || CardID.Split(':') is not [var id, var number])
            return false;

        commodity = id;
        return int.TryParse(number, out amount);
    }

    internal static CardRarity? RarityNamed(string? name) => name switch
    {
        "Common" => CardRarity.Common,
        "Rare" => CardRarity.Rare,
        "Epic" => CardRarity.Epic,
        "Legendary" => CardRarity.Legendary,
        "SuperLegendary" => CardRarity.SuperLegendary,
        _ => null,
    };
}
