namespace Dravon;

/// <summary>Carries its object from one object to another, by a curve over the time of its own clock.</summary>
public sealed class LerpFromAnotherObject : Script
{
    /// <summary>The share of the way, by seconds.</summary>
    public KeyCurve Red = new();

    /// <summary>Content may give them; they have no effect.</summary>
    public KeyCurve Green = new(), Blue = new(), Alpha = new();

    /// <summary>Where they stand when it is switched on counts.</summary>
    public SceneObject? Target, StartPosition;

    Vector3 initialPos, destinationPos;
    TimeModifier? timeMod;

    protected override void OnEnabled()
    {
        timeMod = Get<TimeModifier>();
        if (Target == null || StartPosition == null)
            return;

        destinationPos = Target.Transform.Position;
        Transform.Position = initialPos = StartPosition.Transform.Position;
    }

    protected override void OnStep()
    {
        if (timeMod != null)
            Transform.Position = Vector3.LerpClamped(initialPos, destinationPos, Red.At(timeMod.LocalTime));
    }
}
