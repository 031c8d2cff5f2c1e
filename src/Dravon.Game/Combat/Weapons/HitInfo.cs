namespace Dravon;

/// <summary>One hit.</summary>
public sealed partial class HitInfo
{
    public Vector3 HitPoint;
    public DamageAttacker? AttackDamageHandler;
    public DamageReceiver? ReceiverDamageHandler;

    float damage;

    public void SetDamage(float amount) => damage = amount;

    public float GetHitDamage() => damage;

    public float GetHitDamage(DamageReceiver receiver) => AttackDamageHandler?.ApplyToReceiver(receiver) ?? damage;

    public string AttackerDamageElementString() => AttackDamageHandler?.GetDamageElement().ColourName ?? "";

    public bool AttackerIsPlayer() => AttackDamageHandler?.GetOwner() == DamageHandlerBase.Owner.Player;
}
