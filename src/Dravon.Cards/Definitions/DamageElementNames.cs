namespace Dravon.Cards;

/// <summary>The three ways in which data spells a colour: "GREEN", "Green" and "GRN".</summary>
public static class DamageElementNames
{
    static readonly string[] Names = ["RED", "GREEN", "BLUE", "PURPLE", "YELLOW"];
    static readonly string[] Words = ["Red", "Green", "Blue", "Purple", "Yellow"];
    static readonly string[] Codes = ["RED", "GRN", "BLU", "PUR", "YEL"];

    extension(DamageElement element)
    {
        public string ColourName => Spell(element, Names);

        public string ColourWord => Spell(element, Words);

        public string ColourCode => Spell(element, Codes);
    }

    /// <returns>Undefined for anything but an exact name.</returns>
    public static DamageElement FromName(string? name) => (DamageElement)Array.IndexOf(Names, name);

    public static DamageElement FromWord(string? word) => (DamageElement)Array.IndexOf(Words, word);

    static string Spell(DamageElement element, string[] texts) =>
        (uint)element < texts.Length ? texts[(int)element] : "";
}
