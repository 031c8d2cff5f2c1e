namespace Dravon;

/// <summary>The last samples of the game's time, as a clock for those who ask when no other is left.</summary>
public sealed class TimeModifierRoot : ITimeModifier
{
    public static readonly TimeModifierRoot Shared = new();

    public float LocalTime => (float)TimeManager.Time;

    public float DeltaTime => TimeManager.DeltaTime;

    public float Time => (float)TimeManager.Time;

    public TimeModifier.UpdateMethods UpdateMethod { get => TimeModifier.UpdateMethods.Update; set { } }

    public TimeModifier.InheritMethods InheritMethod { get => TimeModifier.InheritMethods.Local; set { } }
}
