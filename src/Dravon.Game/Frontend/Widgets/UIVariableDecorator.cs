using System.Text.RegularExpressions;

namespace Dravon;

/// <summary>The row that shows a <see cref="VariableDecorator"/>.</summary>
public sealed partial class UIVariableDecorator : Script
{
    VariableDecorator line = new();

    UITextBlock TextBlockValue => field = field.Alive ?? Host.Need<UITextBlock>("TextBlock:Value");

    UITextBlock TextBlockDescription => field = field.Alive ?? Host.Need<UITextBlock>("TextBlock:Description");

    UIImage ImageIcon => field = field.Alive ?? Host.Need<UIImage>("Image:Icon");

    /// <summary>The value, and behind it its change: green for a gain, orange for what is paid on top.</summary>
    public static string ValueText(string value, string? change, bool isPrice = false) => change == null
        ? value
        : $"{value}{(value.Length > 0 ? " " : "")}<{(isPrice ? "#FFB35C" : "#9BDF12")}>{(change.StartsWith('-') ? "" : "+")}{change}<#ffffff>";

    /// <summary>It shows from the next step, or after <see cref="Refresh"/>.</summary>
    public void Initialise(VariableDecorator variable) => line = variable;

    /// <inheritdoc cref="Initialise(VariableDecorator)"/>
    public void Initialise(string description, string icon, Func<string>? value1, Func<string>? value2 = null) =>
        line = new(0, description, icon, value1, value2);

    public void Refresh()
    {
        TextBlockDescription.Text = line.Description;
        var figures = ValueText(line.Value1?.Invoke() ?? "", line.Value2?.Invoke(), line.IsPrice);
        TextBlockValue.Text =
            PlainThousands().Replace(figures, number => MenuMode_Helpers.FormatNumber(int.Parse(number.Value)));
        ImageIcon.AtlasSprite = line.Icon;
    }

    public void SetDescriptionWidth(int pixels)
    {
        if (Get<UIGrid>().Alive is { } grid)
            grid.ColumnDefinitions = [new() { Width = new(pixels) }, .. grid.ColumnDefinitions.Skip(1)];
    }

    public bool ValueContains(string text) =>
        TextBlockValue.Text is { Length: > 0 } shown && shown.Contains(text, StringComparison.Ordinal);

    protected override void OnStarted() => Refresh();

    /// <summary>A whole number that is not written as the language does yet, and is no colour.</summary>
    [GeneratedRegex(@"(?<![\d.,])\d{4,9}(?![\d.,]|[^<]*>)")]
    private static partial Regex PlainThousands();
}
