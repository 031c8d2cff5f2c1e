namespace Dravon;

/// <summary>A beam that winds about its axis, with a slow second wave on top.</summary>
public sealed class LineWave : WaveLine
{
    public bool Widthpulse;
    public float TraceWidthpulsesize = 0.3f;

    /// <summary>In radians a step.</summary>
    public float TraceWidthPulseSpeed = 0.3f;

    /// <summary>Turns for each metre of its length.</summary>
    public float Freq = 2.5f;

    public float Amp = 1;

    /// <summary>How fast both waves travel, in radians a second.</summary>
    public float WalkAuto;

    double walkShift;
    int life;

    protected override float BeginStep()
    {
        var pulse = (MathF.Sin(life++ * TraceWidthPulseSpeed) + 1) * TraceWidthpulsesize;
        return Widthpulse ? TraceWidth + pulse : TraceWidth;
    }

    protected override Vector2 SwingAt(int point)
    {
        walkShift -= Clock.Delta * WalkAuto / Size;
        var (sin, cos) = MathF.SinCos((float)(Lengh * Freq * point * MathF.Tau / Size + walkShift - WalkManual));
        var (slowSin, slowCos) = MathF.SinCos((float)((point + Freq2) * 0.1f + walkShift * 0.4));
        return Amp * new Vector2(sin, cos) + LengthFactor * Amp2 * new Vector2(slowSin, slowCos);
    }
}
