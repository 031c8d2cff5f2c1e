/*
 * Passes each collider notice on through Raise, which fires two events for it: first a plain one,
 * then one that carries the other collider.
 */
namespace Dravon;

/// <summary>Tells when something enters, stays in and leaves the trigger collider on its object.</summary>
[TriggerEvent("OnShapeEnter(Collider)", typeof(Collider)), TriggerEvent("OnShapeStay(Collider)", typeof(Collider))]
[TriggerEvent("OnShapeStay"), TriggerEvent("OnShapeEnter"), TriggerEvent("OnShapeExit")]
[TriggerEvent("OnShapeExit(Collider)", typeof(Collider))]
public class TriggerShape : Trigger
{
    protected override void OnTriggerEntered(Collider other) => Raise("OnShapeEnter", "OnShapeEnter(Collider)", other);

    protected override void OnTriggerStayed(Collider other) => Raise("OnShapeStay", "OnShapeStay(Collider)", other);

    protected override void OnTriggerLeft(Collider other) => Raise("OnShapeExit", "OnShapeExit(Collider)", other);

    /// <summary>
    /// Both names repeat those declared in the attributes on the class, so a renamed event has to
    /// change in both places.
    /// </summary>
    void Raise(string plain, string withCollider, Collider other)
    {
        TriggerLinksComponent.TriggerEvent(plain);
        TriggerLinksComponent.TriggerEvent(withCollider, other);
    }
}
