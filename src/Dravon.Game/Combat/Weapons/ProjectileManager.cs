namespace Dravon;

/// <summary>The definitions of all projectiles.</summary>
public sealed partial class ProjectileManager : MonoSingletonAuto<ProjectileManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("ProjectileDefs.JSON", _ => { });

    public Steps UnloadProjectilesAsync()
    {
        yield break;
    }

    public void LoadProjectiles(List<string> ids, Action<bool> del) => del(false);
}
