namespace Dravon.Game.Tests;

/// <summary>What the eyes and the hand of a <see cref="FairPlayer"/> are capable of.</summary>
/// <param name="Attention">He looks again after so many seconds.</param>
/// <param name="Delay">From what he sees to his hand's answer.</param>
/// <param name="Speed">In widths of the playfield a second; 0 only holds the button.</param>
/// <param name="Error">How far he aims off at most, in widths of the playfield.</param>
/// <param name="SeesShot">The share of the coming shots that he notices.</param>
/// <param name="SeesMark">How likely he is to heed a mark under him, each time he looks.</param>
/// <param name="LeadsAfter">So long into a fight he thinks of the others' colours and skills.</param>
/// <param name="Sways">From side to side, without looking at anything but cards and skills.</param>
sealed record Reflexes(
    float Attention, float Delay, float Speed, float Error, float SeesShot, float SeesMark, float LeadsAfter,
    bool Sways = false)
{
    public static readonly Reflexes Attentive = new(0.25f, 0, 1.6f, 0, 1, 1, 0);

    public static readonly Reflexes Average = new(0.33f, 0.25f, 1.2f, 0.05f, 0.33f, 0.6f, 1);

    public static readonly Reflexes Clumsy = new(0.33f, 0.7f, 0.6f, 0.05f, 0.33f, 0.4f, 8);

    /// <summary>Must lose: a fight is to be looked at.</summary>
    public static readonly Reflexes Blind = Average with { Sways = true };

    public static readonly Reflexes Still = new(1, 0, 0, 0, 0, 0, float.MaxValue);
}
