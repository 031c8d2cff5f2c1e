namespace Dravon.Cards;

/// <summary>A tunable with several alternatives, of which a number kept in the profile chooses one.</summary>
public abstract class MetaABTest
{
    /// <param name="rand">The profile's number, 0 to 100.</param>
    public static int GetIndex(int length, float rand) =>
        Math.Clamp((int)MathF.Floor(length * rand / 100), 0, Math.Max(length - 1, 0));

    public abstract void Init(float rand);
}

/// <summary>The same for alternatives of one type.</summary>
/// <param name="initial">The value before a profile is known, and that of a tunable without alternatives.</param>
public abstract class MetaABTest<T>(T[] data, T initial) : MetaABTest where T : notnull
{
    /// <summary>The alternative that <see cref="Init"/> chose.</summary>
    public T Value { get; private set; } = initial;

    /// <summary>What a profile with this number sees; for the server, which serves many.</summary>
    public T For(float rand) => data.Length > 0 ? data[GetIndex(data.Length, rand)] : Value;

    public override void Init(float rand) => Value = For(rand);

    public override string ToString() => $"{Value}";
}
