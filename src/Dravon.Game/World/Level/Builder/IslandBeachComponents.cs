/*
 * Finds the helicopter, temple and harbour of a beach, the last two through the instances of their
 * prefab links, and gives null or does nothing where one is missing.
 */
namespace Dravon;

/// <summary>The fixed pieces of a player's beach.</summary>
public sealed class IslandBeachComponents : Component
{
    public SceneObject? HelicopterObject;
    public PrefabLink? TempleBeachPrefabLink;
    public PrefabLink? HarbourPrefabLink;

    public SceneObject? GetHelicopter() => HelicopterObject;

    public SceneObject? GetTemple() => TempleBeachPrefabLink.Alive?.PrefabInstance;

    public SceneObject? GetHarbour() => HarbourPrefabLink.Alive?.PrefabInstance;

    public TimelineController? GetHelicopterTimeline() => GetHelicopter().Alive?.Get<TimelineController>();

    public void SetHelicopterActive(bool active) => GetHelicopter().Alive?.Active = active;

    public void SetTempleActive(bool active) => GetTemple().Alive?.Active = active;

    /// <summary>
    /// A harbour that is switched off gives null, and a controller whose own object is off is
    /// passed over even if its ID matches.
    /// </summary>
    public HarbourController? GetHarbourController(HarbourController.HarbourID id) =>
        GetHarbour().Alive is { Active: true } harbour
            ? harbour.AllBelow<HarbourController>()
                .FirstOrDefault(controller => controller.Host.Active && controller.ID == id)
            : null;
}
