namespace Dravon;

/// <summary>Gathers what the patterns on a turret add to its aim, and switches them by name.</summary>
public sealed class AttackPatternManager : Script
{
    readonly List<AttackPattern> attackPatterns = [];

    public bool BOnTarget { get; private set; }

    public Animator? Anim { get; private set; }

    /// <summary>The rig that last asked for the patterns.</summary>
    [Runtime] public TurretController? TurretController { get; set; }

    protected override void OnStarted() => Anim = Get<Animator>();

    public void RegisterAttackPattern(AttackPattern pattern) => attackPatterns.AddUnique(pattern);

    public void ProcessAttackPatterns(string turretName, out Quaternion qFaceAdjust, out Quaternion qPitchAdjust)
    {
        qFaceAdjust = qPitchAdjust = Quaternion.Identity;
        foreach (var pattern in attackPatterns)
        {
            if (!pattern.EnableMe || !pattern.WorksFor(turretName))
                continue;

            if (pattern.IsActive())
                pattern.ActiveUpdateAttackPattern(ref qFaceAdjust, ref qPitchAdjust);
            else
                pattern.InactiveUpdateAttackPattern(ref qFaceAdjust, ref qPitchAdjust);
        }
    }

    public void SetIsOnTarget(bool onTarget)
    {
        BOnTarget = onTarget;
        foreach (var pattern in attackPatterns)
            pattern.SetOnTarget(onTarget);
    }

    public void OnShotFired(int shotsFired)
    {
        foreach (var pattern in attackPatterns)
            pattern.OnShotFired(shotsFired);
    }

    public void OnReload(TurretController turret)
    {
        foreach (var pattern in attackPatterns)
        {
            if (pattern.WorksFor(turret.TurretName))
                pattern.OnReload(turret);
        }
    }

    /// <summary>Only the patterns of these names go on, and those that have no name.</summary>
    /// <param name="names">With "." between them.</param>
    public void SetAttackPatternString(string names)
    {
        DisableAllAttackPatterns();
        EnableAttackPatterns(names, enabled: true);
    }

    public void DisableAllAttackPatterns()
    {
        foreach (var pattern in attackPatterns)
            pattern.SetActivation(false);
    }

    public void EnableAttackPatterns(string names, bool enabled) => EnableAttackPatterns(names.Split('.'), enabled);

    public void EnableAttackPatterns(IEnumerable<string> names, bool enabled)
    {
        foreach (var name in names)
            EnableAttackPattern(name, enabled);
    }

    public void EnableAttackPattern(string name, bool enabled)
    {
        foreach (var pattern in attackPatterns)
        {
            if (pattern.PatternName.Count == 0 || pattern.PatternName.Contains(name))
                pattern.SetActivation(enabled);
        }
    }
}
