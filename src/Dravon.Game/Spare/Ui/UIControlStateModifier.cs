namespace Dravon;

/// <summary>Gives its element another look for each state of the control above it, without code.</summary>
/// <remarks>Nothing is undone by itself: a pressed look needs entries for Normal and Focus that take it back.</remarks>
public sealed partial class UIControlStateModifier : Script
{
    /// <summary>One property's value in one state. Entries for the same state and property are equal.</summary>
    public sealed class ModifierInfo
    {
        public UIControl.StateType State;
        public string PropertyName = "";
        public ModifierValue PropertyValue = new();

        public void Apply(UIElement element) => PropertyValue.Apply(PropertyName, element);

        public ModifierInfo Clone() =>
            new() { State = State, PropertyName = PropertyName, PropertyValue = PropertyValue.Clone() };

        public override bool Equals(object? obj) =>
            obj is ModifierInfo other && State == other.State && PropertyName == other.PropertyName;

        public override int GetHashCode() => HashCode.Combine(State, PropertyName);
    }

    UIElement? element;
    UIControl.StateType? previousState;

    public List<ModifierInfo> Modifiers { get; set; } = [];

    public UIControl? Control { get; private set; }

    public UIControl? FindControl() => Host.Above<UIControl>();

    public void Apply(UIControl.StateType state)
    {
        element = element.Alive ?? Get<UIElement>();
        if (element == null)
            return;

        foreach (var modifier in Modifiers)
        {
            if (modifier.State == state)
                modifier.Apply(element);
        }
    }

    protected override void OnStarted() => Control = FindControl();

    protected override void OnLateStep()
    {
        if (Control == null || Control.State == previousState)
            return;

        previousState = Control.State;
        Apply(Control.State);
    }
}
