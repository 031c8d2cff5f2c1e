namespace Dravon.Engine;

/// <summary>A state of a layer as it is being played; all zeros for none.</summary>
/// <param name="Path">The hash of "Base Layer.Walk"; <paramref name="Name"/> is that of "Walk".</param>
/// <param name="Time">In passes since it began: 2.5 is the middle of the third.</param>
/// <param name="Length">Seconds of one pass, before any speed.</param>
public record struct AnimatorState(
    int Path, int Name, int Tag, float Time, float Length, float Speed, float Multiplier, bool Loop);
