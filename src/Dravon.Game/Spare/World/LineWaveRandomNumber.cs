namespace Dravon;

/// <summary>Lets the second wave of some beams die down and swell again.</summary>
public sealed class LineWaveRandomNumber : Script
{
    /// <summary>The steps from one swell to the next.</summary>
    public float Startlife;

    public float Amp2 = 1;
    public List<SceneObject?> Beamobjects = [];

    float life;

    /// <summary>Drawn anew for each swell.</summary>
    public float Randomoffset { get; private set; }

    protected override void OnStep()
    {
        if (++life > Startlife)
            (Randomoffset, life) = (Rng.Range(-3f, 3), 0);

        var fromMiddle = Startlife > 0 ? 2 * life / Startlife - 1 : 1;
        foreach (var beam in Beamobjects)
            beam.Alive?.Get<LineWave>().Alive?.Amp2 = fromMiddle * fromMiddle * Amp2;
    }
}
