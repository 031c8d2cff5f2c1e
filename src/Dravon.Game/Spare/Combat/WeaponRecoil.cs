namespace Dravon;

/// <summary>Holds the recoil clips of a weapon.</summary>
public sealed class WeaponRecoil : Script
{
    public Clip? RecoilAnim3rdPerson, RecoilAnim1stPersonA, RecoilAnim1stPersonB;
}
