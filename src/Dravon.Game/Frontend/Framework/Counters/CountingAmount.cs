namespace Dravon;

/// <summary>An amount out of a capacity, as it is shown: it takes a second to reach new values.</summary>
public sealed class CountingAmount
{
    const float BlendDuration = 1;

    int previousAmount, previousCapacity;
    float blendTime = BlendDuration;
    bool unseen;

    public int CurrencyAmount { get; private set; }

    public int CurrencyCapacity { get; private set; }

    public int ShownAmount => Blend(previousAmount, CurrencyAmount);

    public int ShownCapacity => Blend(previousCapacity, CurrencyCapacity);

    public float ShownFill => CurrencyCapacity < 1 ? 0 : Maths.Clamp01(
        Maths.Lerp(Share(previousAmount, previousCapacity), Share(CurrencyAmount, CurrencyCapacity), Progress));

    float Progress => blendTime / BlendDuration;

    /// <summary>A count that is still running goes on from where it is.</summary>
    public void CountTo(int amount, int capacity)
    {
        if (amount == CurrencyAmount && capacity == CurrencyCapacity)
            return;

        (previousAmount, previousCapacity) = (ShownAmount, ShownCapacity);
        (CurrencyAmount, CurrencyCapacity, blendTime) = (amount, capacity, 0);
    }

    /// <summary>Skips the counting.</summary>
    public void Arrive() => (blendTime, unseen) = (BlendDuration, true);

    /// <returns>Whether there is something new to show.</returns>
    public bool Advance(float seconds)
    {
        if (blendTime >= BlendDuration && !unseen)
            return false;

        (blendTime, unseen) = (MathF.Min(blendTime + seconds, BlendDuration), false);
        return true;
    }

    static float Share(int amount, int capacity) => capacity < 1 ? 0 : (float)amount / capacity;

    // In double: a float has no room for the last digits of a large hoard.
    int Blend(int from, int to) => (int)Math.Round(double.Lerp(from, to, Progress));
}
