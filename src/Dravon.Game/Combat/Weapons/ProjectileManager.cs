namespace Dravon;

/// <summary>The definitions of all projectiles.</summary>
public sealed partial class ProjectileManager : MonoSingletonAuto<ProjectileManager>
{
    public Steps UnloadProjectilesAsync()
    {
        yield break;
    }

    public void LoadProjectiles(List<string> ids, Action<bool> del) => del(false);
}
