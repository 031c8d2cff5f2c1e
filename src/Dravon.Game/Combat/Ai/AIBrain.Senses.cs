namespace Dravon;

// Where the character is in the picture and among the others, and where it looks.
public sealed partial class AIBrain
{
    /// <summary>The point of the body that counts as its place in the picture.</summary>
    public enum NormalisedCalc
    {
        Unset = -1,
        FromHead,
        FromFeet,
        FromAverage,
        FromSpawnNode,
    }

    const float MostCameraWeight = 1.25f;
    const float FireWarningPerSecond = 4;

    /// <summary>The share of the aim's error that one step mends.</summary>
    public const float AimRate = 0.4f;

    public NormalisedCalc NormaliseCalcFrom;

    /// <summary>Keeps <see cref="ClosestBrain"/> up to date.</summary>
    public bool UpdateClosestBrain;

    bool calculatedScreenNorm;
    float fireWarningTarget, fireWarningCounter;
    Vector3 lookAtWay;
    float lookAtWeight;
    SceneObject? lookRotationBone, lookTargetingBone;

    /// <summary>Shares of the picture from its bottom left; z is the depth.</summary>
    public Vector3 VNormalisedScreen { get; private set; }

    public AIBrain? ClosestBrain { get; private set; }

    /// <summary>Squared.</summary>
    public float ClosestBrainProximity { get; private set; } = float.MaxValue;

    /// <summary>How much the camera cares for it. Above 1 it only takes longer to fade.</summary>
    public float CameraTargetingWeight { get; private set; }

    public static bool Press(int index) => InputManager.TouchActive(index);

    public static bool PressDown(int index) => InputManager.TouchBegan(index);

    public static bool PressUp(int index) => InputManager.TouchEnded(index);

    public static bool PressPosition(out Vector3 position, int index)
    {
        position = Press(index) ? Playfield.Hold(InputManager.TouchPosition(index)) : Vector3.Zero;
        return Press(index);
    }

    public void CalculateNormalisedScreenPositon(NormalisedCalc calc = NormalisedCalc.Unset)
    {
        if (CameraManager.GetMainCamera().Alive is not { } camera)
            return;

        var feet = Transform.Position;
        var point = (calc == NormalisedCalc.Unset ? NormaliseCalcFrom : calc) switch
        {
            NormalisedCalc.FromHead => Head.Alive?.Position ?? feet,
            NormalisedCalc.FromAverage => (feet + (Head.Alive?.Position ?? feet)) / 2,
            NormalisedCalc.FromSpawnNode => SpawnNode.Alive?.Transform.Position ?? feet,
            NormalisedCalc.FromFeet or NormalisedCalc.Unset => feet,
        };
        VNormalisedScreen = Playfield.ShareOf(camera.WorldToScreen(point));
        calculatedScreenNorm = true;
    }

    /// <summary>The margins are shares of the picture that are added all round.</summary>
    public bool IsOnScreen(float widthOff, float heightOff)
    {
        var (x, y) = ScreenPlace();
        return x > -widthOff && x < 1 + widthOff && y > -heightOff && y < 1 + heightOff;
    }

    public bool IsOffScreen(float widthOff, float heightOff)
    {
        var (x, y) = ScreenPlace();
        return x < -widthOff || x > 1 + widthOff || y < -heightOff || y > 1 + heightOff;
    }

    public void IncreaseCameraTargetingWeight() => CameraTargetingWeight = MathF.Min(
        CameraTargetingWeight + CameraManager.Instance.CameraTargetingWeightRiseRate * Clock.Delta, MostCameraWeight);

    public float GetCameraTargetingWeight() => Maths.Clamp01(CameraTargetingWeight);

    /// <summary>Lasts for one step, and then fades.</summary>
    public void ActivateFireWarning() => fireWarningTarget = 1;

    public Colour GetFireWarningColour() => Colour.Lerp(Colour.Red, Colour.Yellow, fireWarningCounter);

    /// <summary>Turns head and upper body by as much as the weapon misses the target. Ask in every step.</summary>
    public void AdjustAimToTargetPoint(Vector3 target, float trackWeight, float interpRate)
    {
        if (Head.Alive is not { } head)
            return;

        var source = OwnerChar!.GetWeaponProjectile().Alive is { } weapon ? weapon.Transform : head;
        var distance = Vector3.Distance(source.Position, target);
        var error = target - (source.Position + source.Forward * distance);
        lookAtWay = head.Forward * distance + error * Maths.Clamp01(interpRate);
        lookAtWeight = trackWeight;
    }

    /// <summary>Aims at the point of its aiming record, if it has the bones for that.</summary>
    public void UpdateLookAt(float blendWeight)
    {
        lookRotationBone = lookRotationBone.Alive ?? Host.Below("Spine");
        lookTargetingBone = lookTargetingBone.Alive ?? Host.Below("R_Hand_Prop");
        if (lookRotationBone != null && lookTargetingBone != null)
            AdjustAimToTargetPoint(SquadAiming.AimingCurrentPos, blendWeight, AimRate);
    }

    /// <summary>For an animator on a child: the look then comes through its <see cref="IKProxy"/>.</summary>
    public void ListenToIKProxy()
    {
        if (Host.Below<IKProxy>().Alive is not { } proxy)
            return;

        proxy.OnAnimatorIKEvent -= OnAnimatorIk;
        proxy.OnAnimatorIKEvent += OnAnimatorIk;
    }

    protected override void OnAnimatorIk(int layer)
    {
        // The clip has put the head back: a point that was reckoned from the bent body would bend it ever further.
        if (lookAtWeight > 0 && OwnerAnim != null && Head.Alive is { } head)
            OwnerAnim.SetLookAt(head.Position + lookAtWay, lookAtWeight, body: 1);
    }

    Transform? Head => OwnerChar.Alive?.GetHead();

    (float X, float Y) ScreenPlace()
    {
        if (!calculatedScreenNorm)
            CalculateNormalisedScreenPositon();
        return (VNormalisedScreen.X, VNormalisedScreen.Y);
    }

    void SenseSurroundings()
    {
        fireWarningCounter =
            Maths.MoveTowards(fireWarningCounter, fireWarningTarget, FireWarningPerSecond * Clock.Delta);
        fireWarningTarget = 0;
        CalculateNormalisedScreenPositon();
        if (UpdateClosestBrain)
            FindClosestBrain();
    }

    void FindClosestBrain()
    {
        (ClosestBrain, ClosestBrainProximity) = (null, float.MaxValue);
        foreach (var other in AIBrainManager.Instance.BrainList)
        {
            if (other == this || other.OwnerChar.Alive?.IsFlaggedForRemoval() == true)
                continue;

            var proximity = Vector3.DistanceSquared(Transform.Position, other.Transform.Position);
            if (proximity < ClosestBrainProximity)
                (ClosestBrain, ClosestBrainProximity) = (other, proximity);
        }
    }

    void DropCameraTargetingWeight()
    {
        if (CameraTargetingWeight > 0)
        {
            var drop = CameraManager.Instance.CameraTargetingWeightDropRate * Clock.Delta;
            CameraTargetingWeight = MathF.Max(CameraTargetingWeight - drop, 0);
        }
    }
}
