namespace Dravon;

/// <summary>The weapons of the level.</summary>
public sealed partial class WeaponManager : MonoSingletonAuto<WeaponManager>
{
    public Steps UnloadLevelWeapons_Async()
    {
        yield break;
    }

    public Steps LoadLevelWeaponsAsync()
    {
        yield break;
    }

    public List<string> EnumerateLevelProjectiles() => [];
}
