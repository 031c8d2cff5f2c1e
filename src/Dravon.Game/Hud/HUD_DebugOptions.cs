namespace Dravon;

/// <summary>Switches for testing the fight. Without such an element in the HUD, their defaults hold.</summary>
public sealed class HUD_DebugOptions : HUD_ElementBase
{
    /// <summary>While it is set, a hit on a guard does not damage the guard's building.</summary>
    public bool InfiniteKillCoverPoint = true;

    /// <summary>Shots find their hits by rays instead of by bodies.</summary>
    public bool ForceProjectilesToRaycast;

    /// <summary>Aimed shots draw the flight that they expect.</summary>
    public bool DebugProjectiles;

    static HUD_DebugOptions? instance;

    /// <summary>Null if there is none, and then each read searches the scenes.</summary>
    public static HUD_DebugOptions? Instance => instance = instance.Alive ?? Find();

    public bool Initialised { get; private set; }

    public override void Show(bool bShow)
    {
        base.Show(bShow);
        Initialise();
    }

    public void Initialise() => Initialised = true;

    static HUD_DebugOptions? Find()
    {
        if (SceneObject.First<HUD_DebugOptions>() == null)
            return null;

        var placed = Array.FindAll(SceneObject.All<HUD_DebugOptions>(), options => options.Transform.Parent != null);
        if (placed.Length > 1)
            Log.Error($"HUD singleton {nameof(HUD_DebugOptions)} has {placed.Length} items. more than 1 in scene!!!");
        return placed.LastOrDefault();
    }
}
