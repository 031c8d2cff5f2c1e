namespace Dravon.Engine;

// The hooks of physics come to enabled scripts on a collider's object and on its body's object.
public abstract partial class Script
{
    TouchWatch? touchWatch;

    internal void TellTriggerEntered(Collider other) => OnTriggerEntered(other);

    internal void TellTriggerStayed(Collider other) => OnTriggerStayed(other);

    internal void TellTriggerLeft(Collider other) => OnTriggerLeft(other);

    internal void TellContact(Contact contact) => OnContact(contact);

    /// <summary>One of the two colliders is a trigger, and they have begun to overlap.</summary>
    protected virtual void OnTriggerEntered(Collider other)
    {
    }

    /// <summary>In every physics step of an overlap, the first included.</summary>
    protected virtual void OnTriggerStayed(Collider other)
    {
    }

    /// <summary>Not sent for a collider that was destroyed.</summary>
    protected virtual void OnTriggerLeft(Collider other)
    {
    }

    /// <summary>Once, when two colliders begin to touch.</summary>
    protected virtual void OnContact(Contact contact)
    {
    }

    void WatchTouches(bool on) => (touchWatch ??= on ? TouchWatch.For(this) : null)?.Switch(on);
}
