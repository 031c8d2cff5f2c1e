/*
 * Switches the listed parts on or off when the ammunition of the weapon on the same object appears
 * or runs out, and leaves them alone in between.
 */
namespace Dravon;

/// <summary>Shows the ammunition on a weapon while its clip holds some.</summary>
public sealed class WeaponVisibilityOnAmmo : Script
{
    public List<SceneObject?> ObjectList = [];

    WeaponProjectile? weaponOwner;
    bool previousVisibility;

    protected override void OnStarted() => weaponOwner = Get<WeaponProjectile>();

    protected override void OnStep()
    {
        if (ObjectList.Count == 0 || weaponOwner == null)
            return;

        var visible = weaponOwner.AmmoVisible || weaponOwner.GetCurrentClipAmmo() > 0;
        // The request counts for one step, so it must be set again to keep the parts shown over an
        // empty clip.
        weaponOwner.AmmoVisible = false;
        if (visible == previousVisibility)
            return;

        previousVisibility = visible;
        foreach (var part in ObjectList)
            part.Alive?.Active = visible;
    }
}
