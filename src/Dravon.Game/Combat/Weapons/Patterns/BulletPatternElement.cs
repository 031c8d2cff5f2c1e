namespace Dravon;

/// <summary>One wave of a bullet pattern. Angles are degrees, lengths millimetres, times milliseconds.</summary>
public sealed class BulletPatternElement
{
    /// <summary>False if no key of the wave was understood; firing ends at such a wave.</summary>
    public bool Ok = true;

    public int Id;

    /// <summary>Bullets in a volley.</summary>
    public int Count = 1;

    /// <summary>Volleys in the wave; with none it only pauses.</summary>
    public int Iterations = 1;

    /// <summary>Yaw: at first, added for each volley, for each bullet, its jitter, and the step of its sweep.</summary>
    public int Angle, AngleStartInc, AngleInc, AngleIncRand, AngleIncSin;

    /// <summary>The same for the pitch.</summary>
    public int Pangle, PangleStartInc, PangleInc, PangleIncRand, PangleIncSin;

    /// <summary>The range of a random step to the side at the launch.</summary>
    public int Radius1, Radius2;

    /// <summary>To the side: at first, added for each bullet, and the step of its sweep.</summary>
    public int Offset, OffsetInc, OffsetIncSin;

    /// <summary>Turns that offset about the upright axis.</summary>
    public int OffsetAngle, OffsetAngleInc;

    /// <summary>Between bullets; none if 1 or less.</summary>
    public int RofDelay = -1;

    /// <summary>After each volley.</summary>
    public int Pause;

    /// <summary>Before the first wave.</summary>
    public int PauseInitial = -1;

    /// <summary>The beat that the wave waits for; 0 for none.</summary>
    public int Synch;

    /// <summary>How long after a volley the looping sound stops; negative for never.</summary>
    public int StopAudio = -1;

    /// <summary>Above 0, shots sound and keep their delay.</summary>
    public int PlayAudio = 1;

    /// <summary>After the wave, 1 puts the weapon away and 2 stops the pattern.</summary>
    public int KillWeapon = -1;

    /// <summary>Sent to the weapon's owner when the wave starts; -1 for nothing.</summary>
    public int BehaviourState = -1;

    /// <summary>Where the sweeps stand. They go on when the pattern starts again.</summary>
    public int LaunchAngleCounter, LaunchAngleSinCounter, LaunchPitchCounter, LaunchPitchSinCounter;

    public int LaunchOffsetSinCounter;
}
