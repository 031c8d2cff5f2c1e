/*
 * Collects the destructibles below the parent, sets them to a starting state and hooks the
 * timeline's callback. When an event's end is reported, they are all set to the opposite state.
 */
namespace Dravon;

/// <summary>Switches the destructibles below its parent over when an event of their timeline ends.</summary>
public sealed class DestructibleTimeline : Script
{
    /// <summary>Whether they take hits until then, or from then on.</summary>
    public bool ActivateDestructibles = true;

    Destructible[] destructibles = [];

    protected override void OnStarted()
    {
        if (Transform.Parent.Alive is not { } timeline)
            return;

        // Collected once, leaving out those inactive at this moment.
        destructibles = timeline.Host.AllBelow<Destructible>(inactive: false);
        Switch(ActivateDestructibles);
        // The controller may sit on the parent or, failing that, on the grandparent.
        var controller = timeline.Get<TimelineController>().Alive ?? timeline.Parent.Alive?.Get<TimelineController>();
        controller.Alive?.EventCallback = EventControlCallback;

        // DamageLevel stages without a body get a kinematic one, which forces and gravity do not
        // move.
        foreach (var stage in destructibles.Where(stage => stage is DamageLevel && stage.Get<Body>() == null))
            stage.Host.Add<Body>().IsKinematic = true;
    }

    TimelineEventCallbackData.ReturnType EventControlCallback(TimelineEventCallbackData data)
    {
        // With ActivateDestructibles true they can be hit until the end; with false, only from
        // then on.
        if (data.EventType == TimelineEvent.EventTypes.OnEndTime)
            Switch(!ActivateDestructibles);
        return TimelineEventCallbackData.ReturnType.Continue;
    }

    void Switch(bool on)
    {
        foreach (var destructible in destructibles)
            destructible.Alive?.Enabled = on;
    }
}
