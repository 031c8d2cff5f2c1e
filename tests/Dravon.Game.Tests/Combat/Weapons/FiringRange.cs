namespace Dravon.Game.Tests;

/// <summary>
/// A field with a backstop, all real weapons, and those of <c>Range/</c> that the game has no use for yet.
/// </summary>
public abstract class FiringRange : FigureFixture
{
    protected const float Chest = 1.1f;

    protected FiringRange(bool pictures = false) : base(pictures)
    {
        WeaponDatabase.Instance.LoadData();
        ProjectileManager.Instance.LoadData();
        foreach (var file in ServerDataManager.Instance.DataFileQueue)
        {
            var real = File.ReadAllText(Path.Combine(Repository.Content, "server", file.FileName)).TrimEnd();
            file.Del?.Invoke(
                $"{real[..^1]},{File.ReadAllText(Path.Combine(Repository.Samples, "Range", file.FileName))[1..]}");
        }

        ServerDataManager.Instance.ClearRequestedDataFiles();
        Packaged.Load<SceneObject>("Range/Range.prefab")!.Copy();
        WeaponStatManager.ResetWeaponStats();

        var loaded = false;
        ProjectileManager.Instance.LoadProjectiles(_ => loaded = true);
        Assert.True(Loop.StepUntil(() => loaded && GameResourceHolder.Instance != null, 200));
    }

    protected static List<Projectile> InFlight =>
        [.. ProjectileManager.Instance.FriendlyProjectiles, .. ProjectileManager.Instance.EnemyProjectiles];

    protected static Vector3 ChestOf(CharController figure) => figure.Transform.Position + Vector3.Up * Chest;

    protected static float Lost(CharController figure) => figure.HealthComponent!.MaxHealth - figure.GetHealth();

    /// <summary>It floats at the height of a chest, points down the range, and deals 10 with each projectile.</summary>
    protected WeaponProjectile Gun(string id, Weapon.OwnerType owner = Weapon.OwnerType.PlayerHuman, float x = 0)
    {
        var (weapons, instance) = (WeaponManager.Instance, WeaponDatabase.CreateWeaponInstance(id));
        weapons.Run(weapons.AddCharacterViewerWeaponAsync(id));
        Assert.True(Loop.StepUntil(() => AssetManager.FindAsset(WeaponDatabase.WeaponAssetPathFromID(id))!.Loaded, 60));

        var gun = weapons.CreateWeapon(instance, owner, 0)!.Get<WeaponProjectile>()!;
        (gun.Transform.Position, gun.RandomFireDirection) = (new Vector3(x, Chest, 0), 0);
        gun.AttackDamageHandler = Shot(instance.GetDamageElement(), 10).AttackDamageHandler;
        return gun;
    }

    /// <summary>A figure of Ember with 1,000 hit points, who stands still.</summary>
    protected EnemyBaseController Dummy(float x, float z, bool ofSquad = false)
    {
        var node = Node("enemy:tollclerk|H:1000|WEP:foe_carbine_RED");
        (node.Transform.Position, node.OverrideSpawnCap, node.Host.Active) = (new Vector3(x, 0, z), true, true);
        Assert.True(Loop.StepUntil(() => node.EnemyController != null, 60), string.Join('\n', Problems));

        var figure = node.EnemyController!;
        figure.Host.SetLayer((int)(ofSquad ? Layers.User_NearRenderEnemy : Layers.User_Enemy), below: true);
        var marker = figure.Host.Below<TargetMarker>().Alive ?? TargetMarker.AddTargetMarker(figure);
        (marker.Type, marker.ForceIntoActiveList) =
            (ofSquad ? TargetMarker.TargetType.Squad : TargetMarker.TargetType.EnemyTroop, true);
        marker.SetOwnerObject(figure.Host);
        Loop.Step(2);
        return figure;
    }
}
