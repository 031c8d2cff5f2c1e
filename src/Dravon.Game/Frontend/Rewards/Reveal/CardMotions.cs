namespace Dravon;

// All three add to their object's angles in every step, so their numbers are degrees a step.

/// <summary>Lets something stand out of a card, and sink back into it as the card turns away.</summary>
public sealed class CardMotion : Script
{
    const float StandOut = -100;

    public Transform? ChildObject;
    public UIButton? Card;

    float time;
    Vector3 childInitialPos, childInitialScale;

    protected override void OnCreated()
    {
        if (ChildObject != null)
            (childInitialPos, childInitialScale) = (ChildObject.LocalPosition, ChildObject.LocalScale);
    }

    protected override void OnStep()
    {
        if (Card == null || ChildObject == null)
            return;

        time += Clock.Delta;
        var facing = Maths.Clamp(MathF.Cos(float.DegreesToRadians(Card.Rotation.Y)) * 1.7f - 0.6f, 0, 1);
        ChildObject.LocalScale = childInitialScale * facing;
        ChildObject.LocalPosition = childInitialPos with { Z = facing * StandOut };
        ChildObject.LocalEulerAngles += new Vector3(0, MathF.Sin(time) * 0.3f, 0);
    }
}

/// <summary>Sways a card a little, each in its own phase.</summary>
public sealed class CardMotionSway : Script
{
    float time;
    int random;

    protected override void OnCreated() => random = Rng.Range(0, 90);

    protected override void OnStep()
    {
        time += Clock.Delta;
        Transform.LocalEulerAngles +=
            new Vector3(MathF.Sin(0.4f * time + random) * 0.02f, MathF.Sin(time + random) * 0.05f, 0);
    }
}

/// <summary>Rocks a pack or a chest.</summary>
public sealed class CardPackMotion : Script
{
    public float StartTime;
    public float MotionScale = 1;

    float time;

    protected override void OnCreated() => time = StartTime;

    protected override void OnStep()
    {
        time += Clock.Delta;
        var swing = MathF.Sin(time) * MotionScale;
        Transform.Turn(new(0, swing / 5, 0));
        Transform.Turn(new(swing / 10, 0, 0));
    }
}
