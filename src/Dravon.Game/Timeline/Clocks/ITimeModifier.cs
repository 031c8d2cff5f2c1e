namespace Dravon;

/// <summary>The reading side of a clock.</summary>
public interface ITimeModifier
{
    /// <summary>Seconds since the clock started, before clamping or looping.</summary>
    float LocalTime { get; }

    float DeltaTime { get; }

    float Time { get; }

    TimeModifier.UpdateMethods UpdateMethod { get; set; }

    TimeModifier.InheritMethods InheritMethod { get; set; }
}
