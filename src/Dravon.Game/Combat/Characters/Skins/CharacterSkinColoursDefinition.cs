namespace Dravon;

/// <summary>The two tints of a character who fights in one colour, "skinColourRED", or of one skin.</summary>
public sealed class CharacterSkinColoursDefinition : CardDefinition
{
    /// <summary>Red, green and blue, from 0 to 255.</summary>
    public int[] Colour1 = [], Colour2 = [];

    public Colour Tint1 => ToColour(Colour1);

    public Colour Tint2 => ToColour(Colour2);

    static Colour ToColour(int[] bytes) =>
        bytes is [var r, var g, var b, ..] ? Colour.FromBytes(r, g, b) : Colour.White;
}
