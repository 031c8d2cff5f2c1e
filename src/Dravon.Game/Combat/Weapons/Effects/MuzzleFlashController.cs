namespace Dravon;

/// <summary>Shows a muzzle flash for a moment, and keeps the end of its beam on what the muzzle points at.</summary>
public sealed class MuzzleFlashController : Script
{
    const float RayLength = 30, MissDistance = 20;

    const int Scenery =
        1 << (int)Layers.Default | 1 << (int)Layers.User_CarSurface | 1 << (int)Layers.User_DestroySurface;
    const int SquadsTargets = Scenery | 1 << (int)Layers.User_Enemy | 1 << (int)Layers.User_ShootableProjectile;
    const int EnemysTargets = Scenery | 1 << (int)Layers.User_Player | 1 << (int)Layers.User_NearRenderEnemy;

    public ParticleEffect? ParticleSystem_ShellEject;

    /// <summary>While it is on, the first are active, the second strike and the third emit.</summary>
    public List<SceneObject?> MuzzleFlashObjList = [], LightningObjList = [], HitObjList = [];

    /// <summary>Turn a little further with each flash.</summary>
    public List<SceneObject?> MuzzleRotateObjList = [];

    /// <summary>The end of the beam; without one, the child "Target".</summary>
    public Transform? MuzzleFlashTarget;

    public bool TargetPositionOnRay = true;

    /// <summary>Negative leaves the length to the weapon.</summary>
    public float MuzzleFlashTime = -1;

    float aliveTimer;
    int rcHitLayers = SquadsTargets;

    public Transform? WhatDidIHit { get; private set; }

    protected override void OnStarted() =>
        MuzzleFlashTarget = MuzzleFlashTarget.Alive ?? Host.AtPath("Target").Alive?.Transform;

    protected override void OnLateStep()
    {
        if (aliveTimer > 0 && (aliveTimer -= Clock.Delta) <= 0)
            SetActiveState(false);
        if (MuzzleFlashTarget == null || !TargetPositionOnRay)
            return;

        var muzzle = Transform.Position;
        var found =
            Physics.Ray(new Ray(muzzle, MuzzleFlashTarget.Position - muzzle), RayLength, rcHitLayers, out var hit);
        MuzzleFlashTarget.Position = found ? hit.Point : muzzle + Transform.Forward * MissDistance;
        WhatDidIHit = found ? hit.Collider.Transform : null;
    }

    public void SetOwnerTypeIsEnemy(bool isEnemy) => rcHitLayers = isEnemy ? EnemysTargets : SquadsTargets;

    /// <param name="flashTime">With 0 it stays on until <see cref="ForceOff"/>.</param>
    public void Flash(float flashTime)
    {
        if (aliveTimer <= 0)
            SetActiveState(true);
        aliveTimer = MuzzleFlashTime >= 0 ? MuzzleFlashTime : flashTime;
        RotateMuzzleFlashObjects();
    }

    public void ForceOff()
    {
        aliveTimer = 0;
        SetActiveState(false);
    }

    public void SetActiveState(bool on)
    {
        foreach (var part in MuzzleFlashObjList)
            part.Alive?.Active = on;
        foreach (var part in LightningObjList)
            part.Alive?.Get<Lightning>().Alive?.Enable = on;
        foreach (var part in HitObjList)
            part.Alive?.Get<ParticleEffect>().Alive?.Emitting = on;
        ParticleSystem_ShellEject.Alive?.Emitting = on;
    }

    void RotateMuzzleFlashObjects()
    {
        var turn = new Vector3(0, 0, Rng.Range(10f, 45f));
        foreach (var part in MuzzleRotateObjList)
            part.Alive?.Transform.Turn(turn);
    }
}
