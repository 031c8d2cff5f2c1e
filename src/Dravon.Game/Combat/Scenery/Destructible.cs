namespace Dravon;

/// <summary>Scenery with a health of its own, which leaves something else in its place when that is spent.</summary>
public abstract class Destructible : Script, IItemHealth
{
    protected const string VehicleDeck = "veh_";

    public SceneObject? NextDamageLevel;
    public float Health = 100;
    public SceneObject? DestroyedEffect;

    /// <summary>The object below at which the effect goes off.</summary>
    public string EffectPositionName = "FX_Position";

    /// <summary>If the mission has decks, a card of this one replaces health, cash and splash damage.</summary>
    public string DestructionDeck = "";

    public float SplashDamage;

    /// <summary>Reported to whoever hits it.</summary>
    public int TypeBits { get; set; }

    public bool IsVehicle { get; protected set; }

    public bool BeenDestroyed { get; protected set; }

    protected float StartHealth { get; set; } = 100;

    protected IItemHit? HitInterface { get; set; }

    public float StartingHealth() => StartHealth = MathF.Max(StartHealth, Health);

    public float CurrentHealth() => Health;

    protected DestructionCard? PullCard() => MissionManager.ValidInstance && MissionManager.Instance.MissionGameRunning
        ? MissionManager.ActiveMissionInstance?.MissionDecks.PullDestructionCard(DestructionDeck)
        : null;

    /// <summary>
    /// Puts a copy beside this object in the tree, so that it outlives it. It has the template's size.
    /// </summary>
    /// <param name="anchor">The object below at which it is to stand, if there is one.</param>
    protected SceneObject? Leave(SceneObject? template, string? anchor = null)
    {
        if (template == null)
            return null;

        var place = anchor == null ? Transform : (Host.Below(anchor).Alive ?? Host).Transform;
        var copy = template.Copy(place.Position, place.Rotation);
        copy.Transform.SetParent(Transform.Parent);
        return copy;
    }
}
