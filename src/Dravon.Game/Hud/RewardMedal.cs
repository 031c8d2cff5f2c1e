namespace Dravon;

/// <summary>The medal that a beaten guard leaves for a moment, with its worth. Its template moves it.</summary>
public sealed class RewardMedal : Script
{
    const float LifeSeconds = 1.1f;

    float lifeTime;

    /// <summary>How it was thrown, for whatever moves it.</summary>
    public Vector3 Velocity { get; private set; }

    protected override void OnStep()
    {
        lifeTime -= Clock.Delta;
        if (lifeTime <= 0)
            Pooled.Release(Host);
    }

    public void Init(Vector3 velocity, int value)
    {
        (Velocity, lifeTime) = (velocity, LifeSeconds);
        Host.Below<UITextBlockCustom>().Alive?.RefreshText = value.ToString();
    }
}
