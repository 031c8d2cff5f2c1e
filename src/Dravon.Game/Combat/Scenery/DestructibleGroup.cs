namespace Dravon;

/// <summary>
/// Pools the damage of the stages below it. When its health is spent, its element of the fight is complete.
/// </summary>
public sealed class DestructibleGroup : Destructible, IDestructibleGroup
{
    /// <summary>How far from the middle to the ends the outer markers lie.</summary>
    const float MarkerSpread = 0.75f;

    /// <summary>Appears when its health falls below the half.</summary>
    public SceneObject? HalflifeEffect;

    public string HalflifePositionName = "Half_life_Position";

    /// <summary>The object goes a step later than its successor comes.</summary>
    public bool DelayedDestroy;

    public float CashValue = 10;

    bool destroyMe;

    public DestructibleGroup() => DestructionDeck = "medium";

    public bool IsDestroyed { get; private set; }

    protected override void OnCreated()
    {
        if (PullCard() is { } card)
            (Health, CashValue, SplashDamage) = (card.Health, card.Cash, card.Damage);
        StartHealth = Health;
    }

    protected override void OnStarted()
    {
        SetParent();
        IsVehicle = DestructionDeck.StartsWith(VehicleDeck, StringComparison.Ordinal)
            || DestructionDeck.StartsWith("lootVehicle", StringComparison.Ordinal);
        SetupTargetMarkers();
        HitInterface = IItemHelpers.FindItemHitInterface(this);
    }

    protected override void OnStep()
    {
        if (destroyMe)
            ProcessDestroy();
    }

    public bool OnChildDamaged(DamageLevel child, float damage, HitInfo hit)
    {
        if (IsDestroyed || BeenDestroyed || destroyMe)
            return false;

        var before = Health;
        if (Health > 0)
            Health = MathF.Max(0, Health - damage);
        HitInterface?.OnHit(hit, before, Health);
        if (Health == 0)
            ChangeToNextLevel();

        if (Health < StartHealth / 2)
        {
            StartHealth = 0;
            HalfLifeEffectOn();
        }

        if (Health != 0)
            return false;

        (hit.DamageCash, IsDestroyed) = ((int)CashValue, true);
        ActionElement.OnElementComplete(Host);
        return true;
    }

    public void ChangeToNextLevel()
    {
        if (Leave(NextDamageLevel).Alive?.Below<ClipPlayer>(inactive: false).Alive is { } player)
        {
            player.PlayAtStart = false;
            player.DefaultState?.Loop = false;
            player.Play(restart: true);
        }

        Leave(DestroyedEffect, EffectPositionName);
        foreach (var marker in Host.AllBelow<TargetMarker>())
            Destroy(marker);

        if (DelayedDestroy)
            destroyMe = true;
        else
            ProcessDestroy();
    }

    void HalfLifeEffectOn() => Leave(HalflifeEffect, HalflifePositionName);

    void ProcessDestroy()
    {
        Destroy(Host);
        (BeenDestroyed, destroyMe) = (true, false);
    }

    void SetParent()
    {
        foreach (var stage in Host.AllBelow<DamageLevel>())
            stage.ParentGroup = this;
    }

    /// <summary>A long thing can be aimed at in its middle and near both ends.</summary>
    void SetupTargetMarkers()
    {
        Box? whole = null;
        foreach (var stage in Host.AllBelow<DamageLevel>(inactive: false))
        {
            stage.SetPartOfDestructibleGroup(IsVehicle);
            if (stage.Get<Collider>().Alive?.Bounds is not { } bounds)
                continue;

            bounds.Enclose(whole ?? bounds);
            whole = bounds;
        }

        if (whole is not { Center: var centre, Extents: var reach })
            return;

        var longest = MathF.Max(reach.X, MathF.Max(reach.Y, reach.Z));
        var spread = new Vector3(Along(reach.X), Along(reach.Y), Along(reach.Z));
        AddMarker("OwnerB_", centre);
        AddMarker("OwnerC_", centre + spread);
        AddMarker("OwnerD_", centre - spread);

        float Along(float extent) => extent >= longest ? extent * MarkerSpread : 0;
    }

    /// <summary>Each gets an object of its own, for one object carries only one marker.</summary>
    void AddMarker(string prefix, Vector3 position)
    {
        var carrier = new SceneObject(prefix + Host.Name);
        Helper.SetParentLocal(carrier, Transform);
        var marker = TargetMarker.AddTargetMarker(this, carrier);
        (marker.TargetName, marker.Type) = (carrier.Name, TargetMarker.TargetType.Environment);
        marker.VTMOffset = position - Transform.Position;
    }
}
