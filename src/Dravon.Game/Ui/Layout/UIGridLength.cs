namespace Dravon;

/// <summary>The width of a grid's column or the height of its row.</summary>
public sealed record UIGridLength
{
    [Authored]
    float unitValue;

    public UIGridLength(float value, UIGridUnitType type = UIGridUnitType.Pixel)
    {
        unitValue = type == UIGridUnitType.Auto ? 0 : value;
        GridUnitType = type;
    }

    /// <summary>For the copies of templates.</summary>
    UIGridLength()
    {
    }

    public static UIGridLength Auto { get; } = new(0, UIGridUnitType.Auto);

    /// <summary>Reference units, or the weight of a star.</summary>
    public float Value => IsAuto ? 1 : unitValue;

    [Authored]
    public UIGridUnitType GridUnitType { get; private set; }

    public bool IsAuto => GridUnitType == UIGridUnitType.Auto;

    public bool IsStar => GridUnitType == UIGridUnitType.Star;

    public bool IsAbsolute => GridUnitType == UIGridUnitType.Pixel;

    /// <summary>Reads "Auto", "120", "*" or "2.5*".</summary>
    public static UIGridLength Parse(string text) => text.Trim() switch
    {
        "Auto" => Auto,
        "*" => new(1, UIGridUnitType.Star),
        [.. var weight, '*'] => new(float.Parse(weight), UIGridUnitType.Star),
        var size => new(float.Parse(size)),
    };

    public override string ToString() => IsAuto ? "Auto" : IsStar ? $"{unitValue}*" : $"{unitValue}";
}
