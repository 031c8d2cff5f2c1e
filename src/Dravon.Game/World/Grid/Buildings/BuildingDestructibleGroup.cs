namespace Dravon;

/// <summary>The breakable parts of a building, which share its health.</summary>
public sealed class BuildingDestructibleGroup : Script
{
    const float DefaultMarkerRadius = 4;
    const int MostPartsPerHit = 101;

    public BuildingController? OwnerBuilding;

    /// <summary>One is picked for each hit.</summary>
    public string[] HitFXKeys = [.. Enumerable.Repeat("SmallHit", 7), "SmallHitExplosion"];

    readonly List<BuildingDestructible> destructibles = [];

    /// <summary>The health of one part, and what is left of the one that is being worn down.</summary>
    float destructibleInitialHealth, destructibleHealth;

    public float MarkerRadius { get; private set; } = DefaultMarkerRadius;

    [Runtime] public bool Invulnerable { get; set; }

    public DamageReceiver? ReceiverDamageHandler { get; private set; }

    public float CurrentHealth => OwnerBuilding.Alive?.GetCurrentHealth() ?? 0;

    public bool IsDestroyed => CurrentHealth <= 0;

    public static void TestNearestDestructibleToPosition(
        Vector3 position, BuildingDestructible? part, ref BuildingDestructible? nearest, ref float nearestSquared)
    {
        if (part == null || !part.Host.Active)
            return;

        var point = part.Get<Collider>().Alive?.Bounds.ClosestPoint(position) ?? part.Transform.Position;
        var squared = Vector3.DistanceSquared(position, point);
        if (squared < nearestSquared)
            (nearest, nearestSquared) = (part, squared);
    }

    /// <summary>Takes the parts that are switched on now.</summary>
    public void Initialise()
    {
        destructibles.Clear();
        var shapes = Array.FindAll(Host.AllBelow<Collider>(), shape => IsShown(shape.Transform));
        foreach (var shape in shapes)
        {
            if (shape.Host != Host)
                shape.Host.GetOrAdd<HitInfoRedirector>().Target = Host;
            if (shape.Get<BuildingDestructible>().Alive is { } part)
                destructibles.Add(part);
        }

        destructibleInitialHealth = destructibles.Count > 0 ? CurrentHealth / destructibles.Count : 0;
        destructibleHealth = destructibleInitialHealth;
        MarkerRadius = DefaultMarkerRadius;
        if (shapes.Length > 0)
            MarkAsTarget(shapes);

        if (OwnerBuilding.Alive is not { ActiveCard: { } card } building
            || building.GetBuildingCardDefinition() is not { } definition)
            return;

        ReceiverDamageHandler = DefenceFigures.Receiver(
            card.Element(), $"building_ON {definition.BuildingType}_ON {definition.BuildingSubType}_ON");
    }

    /// <summary>A squad skill strikes with a percentage of its damage.</summary>
    public void HitPercent(HitInfo hit, float percentToApply)
    {
        SpawnBuildingHitFX(hit.HitPoint);
        if (Invulnerable || LevelController.LevelExiting)
            return;

        hit.ReceiverDamageHandler = ReceiverDamageHandler;
        if (hit.AttackDamageHandler != null && ReceiverDamageHandler != null)
            hit.SetDamage(hit.GetHitDamage(ReceiverDamageHandler) * percentToApply / 100);

        OwnerBuilding.Alive?.TryApplyDamage(hit, applyToDestructibles: false, spawnHitFX: true);
        if (destructibles.Count == 0)
            return;

        destructibleHealth -= hit.GetHitDamage();
        for (var broken = 0; destructibleHealth < 0 && broken < MostPartsPerHit; broken++)
        {
            destructibleHealth += destructibleInitialHealth;
            if (FindNearestDestructibleToPosition(hit.HitPoint).Alive is { } part && part.CreateDestroyedEffect(hit))
                part.Host.Active = false;
        }
    }

    public void SpawnBuildingHitFX(Vector3 position)
    {
        if (HitFXKeys.Length == 0)
            return;

        var key = HitFXKeys[Rand.RandomInt(HitFXKeys.Length)];
        Pooled.Show(GameResourceHolder.Instance.Alive?.GetBuildingHitPrefab(key), position);
    }

    /// <summary>The final part only when no other is left.</summary>
    public BuildingDestructible? FindNearestDestructibleToPosition(Vector3 position)
    {
        BuildingDestructible? nearest = null, final = null;
        var nearestSquared = float.MaxValue;
        foreach (var part in destructibles)
        {
            if (part.FinalDestructible)
                final = part;
            else
                TestNearestDestructibleToPosition(position, part, ref nearest, ref nearestSquared);
        }

        if (nearest == null)
            TestNearestDestructibleToPosition(position, final, ref nearest, ref nearestSquared);
        return nearest;
    }

    /// <summary>A shot. Walls have no defenders to be shot at instead.</summary>
    [Callable]
    void Hit(HitInfo hit)
    {
        if (!hit.AttackerIsPlayer())
            return;

        Audio.Post("Bullet_Impact/Stone", Host);
        HitPercent(hit, 100);
    }

    /// <summary>The group itself may be off: the building is still being put together.</summary>
    bool IsShown(Transform? part) => part == null || part == Transform || (part.Host.Active && IsShown(part.Parent));

    void MarkAsTarget(Collider[] shapes)
    {
        var box = shapes[0].Bounds;
        foreach (var shape in shapes)
            box.Enclose(shape.Bounds);

        MarkerRadius = box.Extents.Length();
        var marker = TargetMarker.AddTargetMarker(this, MarkerRadius);
        marker.TargetName = $"OwnerX_{Host.Name}";
        marker.Type = TargetMarker.TargetType.Environment;
        marker.VTMOffset = box.Center - Transform.Position;
        marker.BuildingOwner = OwnerBuilding;
    }
}
