namespace Dravon;

/// <summary>An arc between two points. With a negative amplitude it crackles: each step draws another wave.</summary>
public sealed class LineWaveElectric : WaveLine
{
    public float Randomoffset;

    protected override float BeginStep()
    {
        if (Amp2 < 0)
            Randomoffset = Rng.Range(-1.5f, 1.5f);
        return LengthFactor * TraceWidth;
    }

    protected override Vector2 SwingAt(int point) =>
        new(0, LengthFactor * Amp2 * MathF.Cos(Clock.Delta + WalkManual + Randomoffset * point * Freq2 * 0.1f));
}
