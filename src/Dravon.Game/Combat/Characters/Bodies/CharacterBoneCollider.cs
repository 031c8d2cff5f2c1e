namespace Dravon;

/// <summary>Passes the hits on one bone to its character.</summary>
public sealed class CharacterBoneCollider : Script
{
    CharController? charController;
    DamageHandlerCarrier? damageHandlerCarrier;

    public CharController? GetCharController() => charController = charController.Alive ?? Host.Above<CharController>();

    public DamageHandlerCarrier? GetDamageHandler() =>
        damageHandlerCarrier = damageHandlerCarrier.Alive ?? Get<DamageHandlerCarrier>();

    public int GetRaycastSelectWeight() => GetDamageHandler().Alive?.DamageHandler.RaycastSelectWeight ?? 0;

    public void SetDamageCarrierHandler(DamageHandlerCarrier dch) => damageHandlerCarrier = dch;

    /// <summary>Its receiver then takes damage as plainly as the colour does.</summary>
    public void SetDamageCarrierHandler(DamageHandlerCarrier dch, DamageElement colour) =>
        (damageHandlerCarrier = dch).DamageHandler.ParseReceiver(colour, "");

    /// <summary>Only an attacker does damage through a bone: what the hit itself carries is dropped.</summary>
    [Callable]
    public void Hit(HitInfo hitinfo)
    {
        if (GetCharController().Alive is not { } character)
            return;

        if (!character.CanBeHit(explosion: false))
        {
            hitinfo.IgnoreHit = true;
            return;
        }

        if (GetDamageHandler().Alive?.DamageHandler is { } receiver)
            (hitinfo.Type, hitinfo.PartScore, hitinfo.ReceiverDamageHandler) = (receiver.DamageType, receiver.Score, receiver);
        hitinfo.SetDamage(0);
        character.Hit(hitinfo);
    }
}
