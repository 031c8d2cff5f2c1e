namespace Dravon.Game.Tests;

/// <summary>Tells what hurts the squad, and whether that was to be seen coming. Step it once a step.</summary>
sealed class HurtWitness
{
    const string Key = "witness";

    /// <summary>A shot counts as announced for so long after its muzzle has glowed.</summary>
    const float VolleySeconds = 3.5f;

    const float MuzzleMetres = 2.5f, BlastMetres = 1;

    /// <summary>A mark, or a mine that has come up, must be seen for so long before it strikes.</summary>
    const float NoticeSeconds = 0.9f;

    const float PauseBetweenLooks = 0.1f;

    readonly List<MuzzleChargeContoller> muzzles = [];

    /// <summary>As of each look, because a gun's kick throws its muzzle far away as the shot leaves.</summary>
    readonly List<(float Time, Vector3 Place, MuzzleChargeContoller Muzzle)> glows = [];

    readonly Dictionary<Projectile, Launch> launches = [];

    /// <summary>Kept apart from what lies on them, which strikes elsewhere before the blast is over.</summary>
    readonly List<(float Time, Vector3 Place)> marks = [];

    readonly Dictionary<string, float> unannounced = [];
    float time, nextLook;

    public float Damage { get; private set; }

    /// <summary>What came from outside the playfield without a mark inside it.</summary>
    public float FromOutside { get; private set; }

    public float WithoutTell { get; private set; }

    /// <summary>The weapons whose shots came without a tell, and what they did.</summary>
    public IEnumerable<string> Culprits => unannounced.OrderByDescending(one => one.Value).Take(4)
        .Select(one => $"{one.Key} {one.Value / Damage:P0}");

    public void Step()
    {
        foreach (var member in SquadController.Instance.GetSquad())
            member.AiBrain.Alive?.RegisterAIAction(Key, new Nerve(this));
        time += Clock.Delta;
        if (time < nextLook || CameraManager.GetMainCamera().Alive is not { } camera)
            return;

        nextLook = time + PauseBetweenLooks;
        SceneObject.All(muzzles, inactive: false);
        glows.RemoveAll(glow => time - glow.Time > VolleySeconds);
        foreach (var muzzle in muzzles)
        {
            if (muzzle.IsCharging && IsSeen(muzzle.Transform.Position))
                glows.Add((time, muzzle.Transform.Position, muzzle));
        }

        var inTheAir = ProjectileManager.Instance.EnemyProjectiles;
        foreach (var (shot, launch) in launches)
            launches[shot] = launch with { Over = launch.Over || !inTheAir.Contains(shot) };
        foreach (var shot in inTheAir)
        {
            if (launches.TryGetValue(shot, out var known) && !known.Over && shot.Life <= known.Life
                && (shot is not ProjectileTargetArea || known.Place == shot.Transform.Position))
            {
                launches[shot] = known with { Life = shot.Life };
                continue;
            }

            if (shot is ProjectileTargetArea)
                marks.Add((time, shot.Transform.Position));
            var age = shot is ProjectileTargetArea ? 0 : shot.Lifetime - shot.Life;
            var from = shot.Transform.Position - shot.Transform.Forward * (age * shot.Speed);
            launches[shot] = new(
                shot.Life, time, shot.Transform.Position, IsSeen(from),
                glows.Exists(glow => IsNear(glow.Place, from)
                    || IsNear(glow.Muzzle.Alive?.Transform.Position ?? glow.Place, from))); // it may fly on meanwhile
        }

        static bool IsNear(Vector3 muzzle, Vector3 from) => (muzzle - from).Flat.Length() < MuzzleMetres;

        bool IsSeen(Vector3 point) => Playfield.Contains(camera.WorldToScreen(point));
    }

    void Feel(HitInfo hit)
    {
        var damage = hit.Damage;
        Damage += damage;
        var (outside, told) = hit.AttackingObject switch
        {
            VolumeDamage blast => (false, marks.Any(mark => time - mark.Time is > NoticeSeconds and < 5
                && (mark.Place - blast.Transform.Position).Flat.Length() < BlastMetres)),
            Projectile shot when launches.TryGetValue(shot, out var launch) => (!launch.Seen, launch.Told),
            _ => (false, true),
        };
        if (outside)
            FromOutside += damage;
        if (told)
            return;

        WithoutTell += damage;
        var weapon = hit.OwnerWeaponID;
        unannounced[weapon] = unannounced.GetValueOrDefault(weapon) + damage;
    }

    /// <param name="Over">It has gone back to its pool, and what is seen of it next is another shot.</param>
    readonly record struct Launch(float Life, float Time, Vector3 Place, bool Seen, bool Told, bool Over = false);

    /// <summary>Hangs in each member's brain, and feels his hits.</summary>
    sealed class Nerve(HurtWitness witness) : AIAction
    {
        public override bool ActionProcessHit(HitInfo hitInfo)
        {
            if (OwnerBrain.OkToDamage)
                witness.Feel(hitInfo);
            return false;
        }
    }
}
