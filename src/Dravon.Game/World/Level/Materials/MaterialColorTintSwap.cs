namespace Dravon;

/// <summary>Tints everything on and below its object in the colour of an element.</summary>
public sealed class MaterialColorTintSwap : Script
{
    public enum ColorTintType
    {
        Red,
        Blue,
        Green,
        Yellow,
        Purple,
        Unset = 999,
    }

    public Colour Red = Colour.Parse("#fc003e");
    public Colour Blue = Colour.Parse("#62aef4");
    public Colour Green = Colour.Parse("#00cb8a");
    public Colour Yellow = Colour.Parse("#ffd75a");
    public Colour Purple = Colour.Parse("#9b6ee8");

    /// <summary>Shown without an element, unless a colour has been given.</summary>
    public Colour Unset = Colour.Grey;

    [AlsoNamed("colorTintType")] public ColorTintType TintType;
    public float WeaponFresnel = 5;

    static readonly List<Renderer> Found = [];

    Colour? givenColour;

    /// <summary>The colour in force.</summary>
    public Colour C => TintType switch
    {
        ColorTintType.Red => Red,
        ColorTintType.Blue => Blue,
        ColorTintType.Green => Green,
        ColorTintType.Yellow => Yellow,
        ColorTintType.Purple => Purple,
        _ => givenColour ?? Unset,
    };

    protected override void OnEnabled() => ApplyColour();

    public void ApplyColour()
    {
        Found.Clear();
        Host.AllBelow(Found);
        foreach (var renderer in Found)
        {
            for (var slot = 0; slot < renderer.MaterialCount; slot++)
            {
                var material = renderer.MaterialAt(slot);
                material.Alive?.Set(MaterialProperties.TintColor, C);
                material.Alive?.Set(MaterialProperties.FresnelPower, WeaponFresnel);
            }
        }

        Found.Clear();
    }

    /// <summary>Takes any colour; it shows when it is next applied.</summary>
    public void SetColour(Colour colour) => (givenColour, TintType) = (colour, ColorTintType.Unset);

    public void SetColourTintType(ColorTintType type)
    {
        TintType = type;
        ApplyColour();
    }

    /// <summary>Takes the first colour whose name the text contains.</summary>
    /// <returns>That name in capitals; empty if there is none.</returns>
    public string SetColourFromStringAttribute(string? attribute)
    {
        foreach (var type in Enum.GetValues<ColorTintType>())
        {
            var name = type.ToString().ToUpperInvariant();
            if (attribute?.Contains(name, StringComparison.OrdinalIgnoreCase) != true)
                continue;

            if (type != ColorTintType.Unset)
                SetColourTintType(type);
            return name;
        }

        return "";
    }
}
