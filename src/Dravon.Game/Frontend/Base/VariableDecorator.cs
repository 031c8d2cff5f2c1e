namespace Dravon;

/// <summary>One line of figures in a dialog. Its values are asked for whenever the line is renewed.</summary>
/// <param name="Order">Lines are shown from the lowest to the highest.</param>
/// <param name="Icon">The name of a sprite.</param>
/// <param name="Value2">The change at the next level, as a signed whole number.</param>
/// <param name="IsPrice">The player pays it, so that more is no gain.</param>
public sealed record VariableDecorator(
    int Order = 0, string Description = "", string Icon = "", Func<string>? Value1 = null, Func<string>? Value2 = null,
    bool IsPrice = false)
{
    public static VariableDecorator Create(
        int order, string description, string icon, Func<string>? value1, Func<string>? value2 = null) =>
        new(order, description, icon, value1, value2);
}
