namespace Dravon.Tests;

public class NamedVariableTests : CoreTest
{
    [Fact]
    public void A_name_belongs_to_the_first_variable_of_each_type_even_when_a_duplicate_is_disposed()
    {
        var first = new NamedVariable<int>("speed");
        var other = new NamedVariable<float>("speed");
        new NamedVariable<int>("speed").Dispose();

        Assert.Same(first, (NamedVariable<int>?)"speed");
        Assert.Same(other, (NamedVariable<float>?)"speed");
        Assert.Throws<InvalidCastException>(() => (ProcessedNamedVariableInt?)"speed");

        first.Dispose();
        Assert.Null((NamedVariable<int>?)"speed");
    }

    [Fact]
    public void Only_changes_are_told_and_modifiers_each_see_the_raw_value()
    {
        var (stored, changes) = (0, new List<string>());
        var armour = new ProcessedNamedVariableRefInt("armour", value => stored = Math.Min(value, 10), () => stored);
        NamedVariableModifier<int> twice = (_, value) => value * 2;
        armour.RegisterChangedNotification((name, now, before) => changes.Add($"{name} {before}>{now}"));
        armour.RegisterModifier((_, value) => value + 5);
        armour.RegisterModifier(twice);
        armour.RegisterModifier(twice);
        armour.Value = 99;
        armour.Value = 10;

        Assert.Equal(["armour 0>10"], changes);
        Assert.Equal(25, armour.ProcessedValue);

        NamedVariableManager.Instance.RemoveModifier(twice);
        Assert.Equal(15, armour.ProcessedValue);
    }
}
