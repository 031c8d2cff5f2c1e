namespace Dravon.Cards;

/// <summary>A tunable with several alternatives, of which a number kept in the profile chooses one.</summary>
public abstract class MetaABTest
{
    /// <param name="rand">The profile's number, 0 to 100.</param>
    public static int GetIndex(int length, float rand) =>
        Math.Clamp((int)MathF.Floor(length * rand / 100), 0, Math.Max(length - 1, 0));

    public abstract void Init(float rand);
}
