/*
 * Fires a pattern text from each weapon that is below its object at the start. SetAttackPattern
 * only records a text; the next OnStep sees that it differs from the one it last fired, stops the
 * weapon and starts it with the new text. ResetFiring goes straight to Fire and needs no change of
 * text.
 */
namespace Dravon;

/// <summary>For trying patterns out: each weapon below it fires the text that it is given.</summary>
public sealed class ViewProjectilePatterns : Script
{
    const string Off = "OFF";

    public Transform? AimAtObject;

    /// <summary>Is switched off when the preview starts.</summary>
    public SceneObject? DisableNode;

    /// <summary>
    /// Both run parallel to WeaponList: one index means the same weapon in all three, so they must
    /// grow together.
    /// </summary>
    readonly List<string> patternList = [], previouspatternList = [];

    public List<WeaponProjectile> WeaponList { get; } = [];

    protected override void OnStarted()
    {
        DisableNode.Alive?.Active = false;
        var definition = WeaponDatabase.CreateWeaponInstance("TestPattern");
        foreach (var weapon in Host.AllBelow<WeaponProjectile>())
        {
            // All the weapons are bound to the one definition created above.
            weapon.BindWeaponDB(definition);
            WeaponList.Add(weapon);
            patternList.Add("");
            previouspatternList.Add("");
        }
    }

    protected override void OnStep()
    {
        for (var i = 0; i < WeaponList.Count; i++)
        {
            if (patternList[i] == previouspatternList[i])
                continue;

            WeaponList[i].EnableBulletPatternFiring(false);
            if (patternList[i] is not ("" or Off))
                Fire(WeaponList[i], previouspatternList[i] = patternList[i]);
        }
    }

    /// <param name="newPattern">"OFF" stops the weapon.</param>
    public void SetAttackPattern(int index, string newPattern)
    {
        Log.Info($"Set index {index} to {newPattern}");
        // The index must be below WeaponList.Count, so this throws until OnStarted has filled the
        // lists.
        patternList[index] = newPattern;
    }

    public void SetProjectilePrefab(int index, string projectileID) =>
        WeaponList[index].WeaponProjectileID = projectileID;

    public void UpdateMuzzleFlashes() => WeaponList.ForEach(weapon => weapon.UpdateMuzzleFlashObject());

    /// <summary>Starts all patterns from their beginning.</summary>
    public void ResetFiring()
    {
        for (var i = 0; i < WeaponList.Count; i++)
        {
            WeaponList[i].EnableBulletPatternFiring(false);
            if (patternList[i].Length > 0)
                Fire(WeaponList[i], patternList[i]);
        }
    }

    void Fire(WeaponProjectile weapon, string pattern)
    {
        weapon.SetBulletPattern(pattern);
        // The target's position is read once per start; without a living target, null is passed.
        weapon.EnableBulletPatternFiring(true, AimAtObject.Alive?.Position);
    }
}
