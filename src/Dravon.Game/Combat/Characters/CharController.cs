namespace Dravon;

/// <summary>Any figure that can be hit.</summary>
public partial class CharController : Script
{
    /// <summary>It gets a health bar at its first hit.</summary>
    public bool RequiresHealthHUD;

    Transform? headBone;

    /// <summary>How it takes damage; its spawner sets it.</summary>
    [Runtime] public DamageReceiver? DamageHandlerRef { get; set; }

    public bool HasHead => HeadBone != null;

    Transform? HeadBone => headBone = headBone.Alive ?? Host.Below("Head").Alive?.Transform;

    /// <returns>Zero for a figure without a head.</returns>
    public Vector3 GetHeadPos() => HeadBone.Alive?.Position ?? Vector3.Zero;
}
