namespace Dravon;

/// <summary>What a member's other actions tell its fire, anew in each step.</summary>
public sealed class SquadFiring
{
    public bool Active, CanOverrideAnims, CanCrouch, WasActive;

    public void Initialise() => Active = CanOverrideAnims = CanCrouch = WasActive = false;
}
