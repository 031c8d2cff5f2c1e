/*
 * Plays the fall of a building, from the sinking of its model to the bare rubble.
 * CollapseActive_Begin raises the dust and sets the speed; CollapseActive_Update then moves on by
 * at most one stage a step, and ends in the Destroyed mode once the building is dead. A building
 * that cannot collapse waits out a short timer instead of sinking. PlaceModels derives both
 * models' places from collapseOffset and the intact model's initial place, so nothing adds up from
 * step to step.
 */
namespace Dravon;

public sealed partial class BuildingController
{
    enum DestroyStage
    {
        Sinking,
        DustSettling,
        ShowingRubble,
        WaitingForDeath,
    }

    const float NonCollapseDestroyedMaxTime = 0.5f;
    const float ShakeMagnitude = 1.5f;
    const float ShudderDegrees = 2.5f;

    /// <summary>The rubble has risen when the model has sunk by an eighth: its floor takes the place of the yard's.</summary>
    const float RubbleLead = 8;

    public SceneObject? CollapseVFXPrefab;

    SceneObject? collapseVFXObj;
    DestroyStage destroyStage;
    /// <summary>
    /// Units a second; this value stays if Collapse_Start finds no usable rate.
    /// </summary>
    float collapseDropRate = 12;

    /// <summary>How far the model has sunk; never above 0.</summary>
    float collapseOffset;

    ParticleEffect? Dust => collapseVFXObj.Alive?.Below<ParticleEffect>();

    /// <summary>Out of the camera's sight the dust has settled: shown again, it would blast once more.</summary>
    protected override void OnDisabled() => ClearDust();

    public void CreateCollapseVFX()
    {
        // Without a prefab there is no dust, and the settling stage ends at its first step.
        if (CollapseVFXPrefab == null)
            return;

        GetIntactInitialPosRotLocal(out var position, out var rotation);
        collapseVFXObj = CollapseVFXPrefab.Copy(
            Transform.ToWorld(position + Vector3.Up * 0.5f), Transform.Rotation * rotation, Host);
    }

    public void CreateBuildingVFX(string key)
    {
        GetIntactInitialPosRotWorld(out var position, out var rotation);
        Resources.Alive?.GetBuildingVFXPrefab(key).Alive?.Copy(
            position, rotation, SceneManager.GetPartition(PartitionID.VFX));
    }

    void Collapse_Start()
    {
        var tunables = MetaConstsManager.MetaConsts;
        var height = IntactBounds.Size.Y;
        // The minimum makes low models fall in less than the drop time. A drop time of 0 gives no
        // finite rate, which the check below turns away.
        var rate = MathF.Max(height / tunables.CollapseDropTime, tunables.MinimumCollapseDropRate);
        if (rate > 0 && float.IsFinite(rate))
            collapseDropRate = rate;

        if (CanCollapse)
        {
            collapseOffset = 0;
            // Twice the time of sinking, plus one: a model 12 high that sinks 4 a second gives 7.
            CameraManager.SetShake(height / collapseDropRate * 2 + 1, ShakeMagnitude);
            ShowResourceEffect(ResourceEffect.Explode, Transform.Position);
        }
        else
        {
            timer = NonCollapseDestroyedMaxTime;
        }

        Get<TargetMarker>().Alive?.Type = TargetMarker.TargetType.Disabled;
        SetObjectVisibility(true, true);
        // Places the models at once, so the rubble starts out of sight, its own height below the
        // ground, and not where it was last.
        if (CanCollapse)
            PlaceModels();
    }

    /// <returns>True while it goes on.</returns>
    bool Collapse_Update()
    {
        if (!CanCollapse)
        {
            timer -= Clock.Delta;
            return timer >= 0;
        }

        collapseOffset -= collapseDropRate * Clock.Delta;
        PlaceModels();
        return collapseOffset >= -IntactBounds.Size.Y;
    }

    void PlaceModels()
    {
        GetIntactInitialPosRotLocal(out var position, out var rotation);
        mainIntactObj.Alive?.Transform.LocalPosition = position + Vector3.Up * collapseOffset;
        mainIntactObj.Alive?.Transform.LocalRotation =
            rotation * Quaternion.Euler(0, 0, Rand.RandomFloat(ShudderDegrees));

        var height = IntactBounds.Size.Y;
        // At a height of 8, the rubble is half risen when the model has sunk 0.5, and fully at 1.
        // A model without height would divide by zero, so its rubble counts as risen.
        var risen = height > 0 ? MathF.Min(1, -collapseOffset / height * RubbleLead) : 1;
        mainDestroyedObj.Alive?.Transform.LocalPosition =
            position + Vector3.Down * (destroyedBounds.Size.Y * (1 - risen));
    }

    /// <summary>
    /// Stops new dust only; what is in the air lives on, and DustSettle_Update waits for it.
    /// </summary>
    void DustSettle_Start() => Dust.Alive?.EnableEmission(false);

    /// <returns>True while there is dust in the air.</returns>
    bool DustSettle_Update()
    {
        if (Dust.Alive is { Count: > 0 })
            return true;

        ClearDust();
        return false;
    }

    void ClearDust()
    {
        Destroy(collapseVFXObj);
        collapseVFXObj = null;
    }

    void CollapseActive_Begin(int previousMode)
    {
        destroyStage = DestroyStage.Sinking;
        CreateCollapseVFX();
        Collapse_Start();
    }

    void CollapseActive_Update()
    {
        // The conditions do the work of their stages: Collapse_Update and DustSettle_Update run in
        // each step of theirs, and the stage changes only when they return false.
        switch (destroyStage)
        {
            case DestroyStage.Sinking when !Collapse_Update():
                DustSettle_Start();
                destroyStage = DestroyStage.DustSettling;
                break;
            case DestroyStage.DustSettling when !DustSettle_Update():
                destroyStage = DestroyStage.ShowingRubble;
                break;
            case DestroyStage.ShowingRubble:
                SetObjectVisibility(false, true);
                destroyStage = DestroyStage.WaitingForDeath;
                break;
            case DestroyStage.WaitingForDeath when IsBuildingDead():
                SetMode(BuildingMode.Destroyed);
                break;
        }
    }
}
