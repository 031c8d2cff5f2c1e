namespace Dravon;

public sealed partial class BulletPattern
{
    /// <summary>What a wave can command at its start. Brains read further ones, such as that of a shield.</summary>
    const int NoCommand = -1, StartCharge = 1000, EndCharge = 1001, PlayEnter = 6000, PlayExit = 6001;

    const int PutWeaponAway = 1, StopAfterWave = 2;

    /// <summary>A pattern never runs dry: this is what the clip reads while it fires.</summary>
    const int EndlessClip = 100;

    const float Milli = 0.001f;

    /// <summary>The first beat of a fight comes so long after its first guard waits for it, so that the others join in.</summary>
    const float UpbeatSeconds = 0.5f;

    /// <summary>The beat that all patterns share, and the step in which it last moved on.</summary>
    static float synchTimer;

    static int synchedInFrame = -1;

    /// <summary>The building at whose fight the beat began.</summary>
    static BuildingController? synchedFight;

    public TimelineController? WeaponTimeline;
    public WeaponSpinner? WeaponSpinner;

    /// <summary>What the muzzle looks at; without it the muzzle is at rest.</summary>
    [Runtime] public Vector3? VFireAt;

    /// <summary>While a line shows where the next shot will go.</summary>
    Vector3? announcedAim;

    DamageElement element = DamageElement.Undefined;
    Routine? routine;
    bool firingWanted, firstLoop = true;
    string shotSound = "";
    bool loopingAudio, loopingAudioStarted;

    /// <summary>What a wait ran over is taken off the next one.</summary>
    float pauseTimer, rofTimer;

    float fireChance = 1, rofMultiplier = 1;
    bool passTakesTime;
    Quaternion lastFireRotation = Quaternion.Identity;

    static BulletPattern() => GameLoop.OnReset(() => (synchTimer, synchedInFrame, synchedFight) = (0, -1, null));

    /// <summary>A volley is leaving; false in the pauses.</summary>
    public bool IsShooting { get; private set; }

    /// <summary>The last command of a wave.</summary>
    public int BehaviourState { get; private set; } = NoCommand;

    /// <summary>Through all volleys of the wave, from 0 to 1.</summary>
    public float IterationProgress { get; private set; }

    /// <summary>Null unless the flash turns with the shots.</summary>
    public MuzzleFlashController? MuzzleFlashController { get; private set; }

    protected override void OnStep()
    {
        if (Weapon != null)
        {
            rofMultiplier = SquadSkillManager.Instance.GetROF(element, Weapon.Owner);
            fireChance = SquadSkillManager.Instance.GetFireChance(element, Weapon.Owner);
        }

        if (!AngleMuzzleFlashController)
            return;

        MuzzleFlashController = MuzzleFlashController.Alive ?? Host.Below<MuzzleFlashController>();
        MuzzleFlashController.Alive?.Transform.Rotation = lastFireRotation;
    }

    protected override void OnLateStep()
    {
        if (synchedInFrame != Clock.Frame)
            (synchTimer, synchedInFrame) = (synchTimer + GetDeltaTime(), Clock.Frame);
    }

    protected override void OnDisabled() => EnableFiring(false);

    public void SetWeapon(WeaponProjectile weapon)
    {
        Weapon = weapon;
        if (Definition is { } definition)
            element = DamageElementNames.FromName(definition.ElementType);
    }

    public void SetShotSound(string sound, bool looping) => (shotSound, loopingAudio) = (sound, looping);

    /// <summary>While it is on, the pattern repeats. The first shots may leave within the call.</summary>
    public void EnableFiring(bool enable)
    {
        if (Definition is { } definition)
            SetShotSound(definition.SoundShot ?? "", definition.SoundShotLooping);

        firingWanted = enable;
        if (enable && !IsFiring() && ActiveAndEnabled)
        {
            firstLoop = true;
            routine = Run(ProcessBullets());
        }

        // Those first shots may have switched it off again.
        if (firingWanted)
            return;

        Stop(routine);
        StopLoopingAudio();
        (routine, firstLoop, IsShooting, announcedAim) = (null, true, false, null);

        // A wait that was cut short would shorten the next warning, also that of the weapon's next carrier.
        (pauseTimer, rofTimer) = (0, 0);
    }

    public bool IsFiring() => routine is { Running: true };

    /// <summary>The next wave waits as if it were the first.</summary>
    public void ResetFirstLoop() => firstLoop = true;

    public float GetDeltaTime() => Clock.Delta * rofMultiplier;

    public void FireBullet(Vector3 position, Quaternion rotation)
    {
        if (Weapon == null)
            return;

        WeaponSpinner.Alive?.BulletPatternFired = true;
        Weapon.CreateProjectile(position, rotation, blastIndex: 0, targetLayer: -1);
        lastFireRotation = rotation;
    }

    static void PointMuzzle(Transform tip, Vector3? at)
    {
        if (at is { } target)
            tip.LookAt(target);
        else
            tip.LocalRotation = Quaternion.Identity;
    }

    /// <summary>All fights keep the same beats, but each begins with one, so that nobody waits long for the first volley.</summary>
    static float UntilBeat(float period)
    {
        var fight = DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: false);
        if (fight != synchedFight)
            (synchedFight, synchTimer) = (fight, -UpbeatSeconds);
        return period - Maths.Repeat(synchTimer, period);
    }

    static float Sine(ref int phase, int step) => MathF.Sin((phase += step) * Maths.DegToRad);

    static int Jitter(int most) => Rng.Range(-most, most);

    Steps ProcessBullets()
    {
        var index = Flow == PatternFlow.Linear ? 0 : Rng.Range(0, PatternList.Count);
        var (finished, offsetAngle) = (0, 0);
        passTakesTime = false;
        while (PatternList.Count > 0 && PatternList[index %= PatternList.Count] is { Ok: true } wave)
        {
            if (firstLoop)
            {
                for (var waited = 0f; waited < wave.PauseInitial * Milli; waited += GetDeltaTime())
                    yield return Wait.EndOfFrame;
                firstLoop = false;
            }

            IsShooting = false;
            if (wave.BehaviourState != NoCommand)
                HandleBehaviourState(wave.BehaviourState);

            // A wave without volleys has its pause all the same.
            var (launched, total) = (0, (float)wave.Count * wave.Iterations);
            for (var volley = 0; volley < Math.Max(wave.Iterations, 1); volley++)
            {
                var count = wave.Iterations < 1 ? 0 : wave.Count;
                var aim = count > 0 ? BeginVolley(wave) : default;
                for (var bullet = 0; bullet < count; bullet++)
                {
                    (IterationProgress, IsShooting) = (++launched / total, true);
                    var delayed = wave is { PlayAudio: > 0, RofDelay: >= 2 };
                    while (delayed && Waits(ref rofTimer, wave.RofDelay))
                    {
                        IterationProgress =
                            MathF.Min((launched + MathF.Min(rofTimer / (wave.RofDelay * Milli), 1)) / total, 1);
                        yield return Wait.EndOfFrame;
                    }

                    if (wave.PlayAudio > 0 && (delayed || bullet == 0))
                        PlayBulletSound();
                    Launch(wave, ref aim, offsetAngle += wave.OffsetAngleInc);
                }

                IsShooting = false;
                CheckStopAudio(wave.StopAudio);
                while (Waits(ref pauseTimer, wave.Pause))
                    yield return Wait.EndOfFrame;
            }

            var endsPass = ++finished >= PatternList.Count;
            if (!EndWave(wave, launched, endsPass))
                yield break;

            if (wave.Synch > 0)
            {
                passTakesTime = true;
                // Not Wait.Seconds, which makes an object for each new length: hardly two of these are equal.
                var beat = Clock.Now + UntilBeat(wave.Synch * Milli);
                do
                    yield return Wait.Frame;
                while (!Clock.Reached(Clock.Now, beat));
            }

            index = NextWave(index);
            if (!endsPass)
                continue;

            // A pattern without any delay or pause would never let the step end.
            if (!passTakesTime)
                yield return Wait.Frame;
            (finished, passTakesTime) = (0, false);
        }
    }

    /// <summary>
    /// Moves the clock on for as long as it has not reached the time, and then takes the time off it.
    /// </summary>
    bool Waits(ref float clock, int milliseconds)
    {
        if (milliseconds <= 0)
            return false;

        passTakesTime = true;
        var early = clock < milliseconds * Milli;
        clock += early ? GetDeltaTime() : -milliseconds * Milli;
        return early;
    }

    Aim BeginVolley(BulletPatternElement wave)
    {
        wave.LaunchAngleCounter += wave.AngleStartInc;
        wave.LaunchPitchCounter += wave.PangleStartInc;
        Weapon.Alive?.SetCurrentClipAmmo(EndlessClip);
        return new(
            wave.Angle + Jitter(wave.AngleIncRand) + wave.LaunchAngleCounter,
            wave.Pangle + Jitter(wave.PangleIncRand) + wave.LaunchPitchCounter,
            wave.Offset * Milli);
    }

    /// <summary>Fires one bullet, and moves the aim on to the next.</summary>
    void Launch(BulletPatternElement wave, ref Aim aim, int offsetAngle)
    {
        if (wave.AngleIncSin > 0)
            aim.Yaw = (int)(Sine(ref wave.LaunchAngleSinCounter, wave.AngleIncSin) * wave.Angle);
        if (wave.PangleIncSin > 0)
            aim.Pitch = (int)(Sine(ref wave.LaunchPitchSinCounter, wave.PangleIncSin) * wave.Pangle);
        var side = aim.Offset * (wave.OffsetIncSin > 0 ? Sine(ref wave.LaunchOffsetSinCounter, wave.OffsetIncSin) : 1);

        if (Weapon.Alive?.WeaponTipLocator.Alive is { Transform: var tip })
        {
            PointMuzzle(tip, announcedAim ?? VFireAt);
            var position = tip.Position + Quaternion.Euler(0, offsetAngle, 0) * (tip.Right * side);
            if (Rng.Range(wave.Radius1 * Milli, wave.Radius2 * Milli) is > 0 and var radius)
                position += Rng.OnSphere.Flat.Normalized * radius;
            if (Rng.Value <= fireChance)
                FireBullet(position, tip.Rotation * Quaternion.Euler(aim.Pitch, aim.Yaw, 0));
        }

        aim.Yaw = wave.AngleIncRand > 0 ? wave.Angle + Jitter(wave.AngleIncRand) : aim.Yaw + wave.AngleInc;
        aim.Pitch = wave.PangleIncRand > 0 ? wave.Pangle + Jitter(wave.PangleIncRand) : aim.Pitch + wave.PangleInc;
        aim.Offset += wave.OffsetInc * Milli;
    }

    /// <returns>Whether the pattern goes on.</returns>
    bool EndWave(BulletPatternElement wave, int launched, bool endsPass)
    {
        if (Weapon == null)
            return true;

        if (endsPass)
            Weapon.SetCurrentClipAmmo(0);
        Weapon.DoFireEvent(launched);
        if (wave.KillWeapon != PutWeaponAway)
            return wave.KillWeapon != StopAfterWave && firingWanted;

        wave.KillWeapon = 0;
        Pooled.Release(Weapon.Host);
        return false;
    }

    int NextWave(int index) => Flow switch
    {
        PatternFlow.Random => Rng.Range(0, PatternList.Count),
        PatternFlow.RandomChange => index + Rng.Range(1, Math.Max(PatternList.Count, 1)),
        PatternFlow.Linear or PatternFlow.LinearRandomStart => index + 1,
    };

    void HandleBehaviourState(int command)
    {
        BehaviourState = command;
        if (command is StartCharge or EndCharge)
            Charge(command == StartCharge);
        else if (command is PlayEnter or PlayExit)
            SetWeaponTimelineState(command == PlayEnter ? "Enter" : "Exit");
    }

    void Charge(bool on)
    {
        announcedAim = null;
        if (Weapon == null)
            return;

        Weapon.EnableCharge(on);
        if (!on || Weapon.WeaponTipLocator.Alive is not { Transform: var tip })
            return;

        PointMuzzle(tip, VFireAt);
        announcedAim = Weapon.LayAimLine();
    }

    void SetWeaponTimelineState(string state)
    {
        WeaponTimeline = WeaponTimeline.Alive ?? Get<TimelineController>();
        if (WeaponTimeline == null || WeaponTimeline.ActiveRange?.Identifier == state)
            return;

        WeaponTimeline.PlayRange(state);
        BehaviourState = NoCommand;
    }

    void PlayBulletSound()
    {
        if (shotSound.Length == 0 || (loopingAudio && loopingAudioStarted))
            return;

        Audio.Post(shotSound, Host);
        loopingAudioStarted = loopingAudio;
    }

    void CheckStopAudio(int afterMilliseconds)
    {
        if (afterMilliseconds == 0)
            StopLoopingAudio();
        else if (afterMilliseconds > 0)
            CallLater(StopLoopingAudio, afterMilliseconds * Milli);
    }

    void StopLoopingAudio()
    {
        if (loopingAudioStarted && shotSound.Length > 0)
            Audio.Post(shotSound, Host, AudioAction.AdvanceSequence);
        loopingAudioStarted = false;
    }

    /// <summary>Where the next bullet of a volley goes, and how far to the side it starts.</summary>
    record struct Aim(int Yaw, int Pitch, float Offset);
}
