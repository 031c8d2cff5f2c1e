namespace Dravon;

/// <summary>One stage of scenery that can be shot apart: intact, burning, wreck.</summary>
public sealed class DamageLevel : Destructible
{
    /// <summary>Such a stage breaks by itself, without harm to its group.</summary>
    const string GlassDeck = "Glass";

    /// <summary>It takes hits, and passes them on to its group, but never changes.</summary>
    public bool Immortal;

    /// <summary>The steps after its start in which hits do nothing.</summary>
    public float Animationlengh;

    public int CashValue = 10;

    float timer;
    bool partOfDestructibleGroup;
    DamageReceiver? receiverDamageHandler;

    public DamageLevel() => DestructionDeck = "soft";

    [Runtime] public IDestructibleGroup? ParentGroup { get; set; }

    protected override void OnStarted()
    {
        timer = Animationlengh;
        if (ParentGroup == null && !partOfDestructibleGroup && Get<HitInfoRedirector>() == null)
            SetupTargetMarker();
        if (DestructionDeck.Length > 0 && PullCard() is { } card)
            (Health, CashValue, SplashDamage) = (card.Health, (int)card.Cash, card.Damage);
        if (receiverDamageHandler == null)
            ParseReceiver(DestructionDeck.StartsWith(VehicleDeck, StringComparison.Ordinal));
        HitInterface = IItemHelpers.FindItemHitInterface(this);
    }

    protected override void OnStep()
    {
        if (timer > 0)
            timer--;
    }

    public void SetHealth(float value) => Health = value;

    public void SetIsVehicle() => ParseReceiver(vehicle: true);

    /// <summary>The group is aimed at in its stead.</summary>
    public void SetPartOfDestructibleGroup(bool vehicle)
    {
        partOfDestructibleGroup = true;
        Destroy(Get<TargetMarker>());
        ParseReceiver(vehicle);
    }

    public void SetSplashDamageFromDestructionDeck() => SplashDamage = PullCard()?.Damage ?? SplashDamage;

    public void SetupTargetMarker()
    {
        if (Get<Collider>().Alive is not { } shape)
            return;

        var marker = TargetMarker.AddTargetMarker(Host);
        (marker.TargetName, marker.Type) = ($"OwnerA_{Host.Name}", TargetMarker.TargetType.Environment);
        (marker.VTMOffset, marker.DamageLevelEnvironmentType) = (shape.Bounds.Center - Transform.Position, true);
    }

    [Callable]
    public void WobbleCar(HitInfo hit) => Hit(hit);

    [Callable]
    public void Hit(HitInfo hit)
    {
        if (BeenDestroyed || !Enabled)
            return;

        hit.ReceiverDamageHandler = receiverDamageHandler;
        var damage = hit.GetHitDamage(receiverDamageHandler);
        if (damage > 0)
            damage = MathF.Ceiling(damage);
        if (timer > 0)
            return;

        var before = Health;
        Health = MathF.Max(0, before - damage);
        HitInterface?.OnHit(hit, before, Health);
        if (ParentGroup is { } group && DestructionDeck != GlassDeck)
        {
            hit.HitDestructibleTypeBits = group.TypeBits;
            if (group.OnChildDamaged(this, damage, hit))
            {
                hit.HitDestructibleDestroyed = true;
                return;
            }
        }

        if (Immortal || Health > 0)
            return;

        hit.HitDestructibleTypeBits = TypeBits;
        if (ChangeToNextLevel())
            (hit.HitDestructibleDestroyed, hit.DamageCash) = (true, CashValue);
    }

    /// <returns>Whether what it has become is the wreck: only that change counts as a destruction.</returns>
    public bool ChangeToNextLevel()
    {
        BeenDestroyed = true;
        Destroy(Get<TargetMarker>());
        if (Leave(DestroyedEffect, EffectPositionName) != null)
            SetSplashDamageFromDestructionDeck();
        if (Leave(NextDamageLevel).Alive is not { } next)
            return false;

        PassOnShadows(next);
        Helper.SetLayer(next, Host.Layer, recursive: true);
        Destroy(Host);
        if (next.Get<DamageLevel>().Alive is not { } level)
            return true;

        level.ParentGroup = ParentGroup;
        if (IsVehicle)
            level.SetIsVehicle();
        return level.NextDamageLevel == null || level.Immortal;
    }

    void ParseReceiver(bool vehicle)
    {
        (receiverDamageHandler ??= new()).ParseReceiver(DamageElement.RED, vehicle ? " vehicle_ON" : "");
        IsVehicle |= vehicle;
    }

    void PassOnShadows(SceneObject next)
    {
        var (from, to) = (Get<Renderer>(), next.Get<Renderer>());
        if ((from == null || to == null) && Transform.ChildCount == 1 && next.Transform.ChildCount == 1)
            (from, to) = (Transform.Child(0).Get<Renderer>(), next.Transform.Child(0).Get<Renderer>());
        if (from != null && to != null)
        {
            to.ProbeAnchor = from.ProbeAnchor;
            (to.ShadowCastingMode, to.ReceiveShadows) = (from.ShadowCastingMode, from.ReceiveShadows);
        }
    }
}
