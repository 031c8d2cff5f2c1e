namespace Dravon;

/// <summary>What a timeline event asks of the strike that it belongs to.</summary>
public sealed class SendFireData
{
    public enum WaitMode
    {
        None,
        RandomDelay,

        /// <summary>A random wait, after which the squad's coming near sets it off as well.</summary>
        Proximity,

        /// <summary>As long as a bullet of its weapon lives.</summary>
        DelayBulletLife,
    }

    public bool GenerateVolumeDamage = true;

    /// <summary>Gives the strike back to its pool.</summary>
    public bool Killme = true;

    public bool GenerateHitFX = true;

    /// <summary>The range of a random wait; negative for none.</summary>
    public float DelayMin = -1;

    public float DelayMax = -1;
    public string PostWaitJumpRange = "Explode";
    public bool Proximity2D = true;

    /// <summary>
    /// The inner and the outer radius within which the squad sets it off, each with the range that then plays.
    /// </summary>
    public float ProximityA = 1.5f;

    public string ProximityAJumpRange = "Explode";
    public float ProximityB = -1;
    public string ProximityBJumpRange = "Explode";

    /// <summary>The id of a weapon to put down at the strike.</summary>
    public string DeployWeapon = "";

    public bool UseActivateByLevelGFX;

    [AlsoNamed("waitMode")] public WaitMode Waiting;
}
