using static Dravon.MaterialColorTintSwap;

namespace Dravon;

/// <summary>Hands an element to all the tinted parts of an object.</summary>
public sealed class MaterialColorTintMessage : Script
{
    [AlsoNamed("colorTintType")] public ColorTintType TintType;

    readonly List<MaterialColorTintSwap> colorTintList = [];
    ColorTintType previousColorTintType = ColorTintType.Unset;

    protected override void OnStarted() => InitialiseColourLists();

    public void InitialiseColourLists()
    {
        if (colorTintList.Count > 0)
            return;

        RefreshSwapList();
        previousColorTintType = ColorTintType.Unset;
    }

    /// <summary>Finds the parts anew, after the object has got others.</summary>
    public void RefreshSwapList()
    {
        colorTintList.Clear();
        Host.AllBelow(colorTintList);
        foreach (var swap in colorTintList)
            swap.TintType = TintType;
    }

    public void ApplyColours()
    {
        foreach (var swap in colorTintList)
            swap.Alive?.ApplyColour();
    }

    public void SetElement(DamageElement element)
    {
        InitialiseColourLists();
        if (TintOf(element) is not { } type)
            return;

        TintType = type;
        if (type == previousColorTintType)
            return;

        previousColorTintType = type;
        foreach (var swap in colorTintList)
            swap.Alive?.SetColourTintType(type);
    }

    /// <param name="colourName">"RED", "BLUE" and so on; anything else changes nothing.</param>
    public void SetElement(string? colourName) => SetElement(DamageElementNames.FromName(colourName));

    public void SetElement(Colour colour)
    {
        InitialiseColourLists();
        TintType = previousColorTintType = ColorTintType.Unset;
        foreach (var swap in colorTintList)
            swap.Alive?.SetColour(colour);
        ApplyColours();
    }

    static ColorTintType? TintOf(DamageElement element) => element switch
    {
        DamageElement.RED => ColorTintType.Red,
        DamageElement.GREEN => ColorTintType.Green,
        DamageElement.BLUE => ColorTintType.Blue,
        DamageElement.PURPLE => ColorTintType.Purple,
        DamageElement.YELLOW => ColorTintType.Yellow,
        _ => null,
    };
}
