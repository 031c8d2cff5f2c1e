/*
 * Ties named events to calls on other objects. Triggers raise an event by name through
 * TriggerEvent, which walks the links and sends the function of each one that TargetOf lets
 * through. Operations holds the permitted function names; it is consulted on reading, to report a
 * bad link, and again at each event, to pass over it.
 */
using System.Reflection;

namespace Dravon;

/// <summary>Answers the events of the triggers on its object with calls, at once and in the order written.</summary>
[TriggerEvent("OnTriggerDisable"), TriggerEvent("OnTriggerEnable")]
public sealed class TriggerLinks : Script
{
    /// <summary>Content can call these and nothing else.</summary>
    static readonly HashSet<string> Operations =
    [
        nameof(TriggerCounter.UpdateValue),
        nameof(CarWobble.WobbleCar),
        .. new[] { typeof(TriggerLinks), typeof(TriggerCounter), typeof(TriggerTimer), typeof(TriggerAnimation) }
            .SelectMany(type => type.GetMethods())
            .Where(method => method.IsDefined(typeof(TriggerFunctionAttribute)))
            .Select(method => method.Name),
    ];

    public List<TriggerLink> Links = [];

    protected override void OnRead(Action<string> report)
    {
        foreach (var link in Links.Where(link => !Operations.Contains(link.TargetFunction)))
            report($"a link cannot call \"{link.TargetFunction}\"");
    }

    protected override void OnEnabled() => TriggerEvent("OnTriggerEnable");

    protected override void OnDisabled() => TriggerEvent("OnTriggerDisable");

    public void TriggerEvent(string name)
    {
        // The calls run inside this loop, so a called function must not add or remove links here:
        // that would break the enumeration.
        foreach (var link in Links)
        {
            if (TargetOf(link, name).Alive is not { } target)
                continue;

            // A call by name would not reach an object that is off.
            if (link.TargetFunction is nameof(ActivateGameObject) or nameof(ActivateGameObjectUpdateTimelines))
                target.Active = true;
            else
                target.Send(link.TargetFunction);

            // The search leaves out what is inactive, so it has to come after the object is
            // switched on.
            if (link.TargetFunction == nameof(ActivateGameObjectUpdateTimelines))
                target.Below<TimelineController>(inactive: false).Alive?.Update();
        }
    }

    /// <summary>
    /// Carries a value along with the call, so that one counter's "OnValueChanged(int)" can drive
    /// another's UpdateValue.
    /// </summary>
    public void TriggerEvent<T>(string name, T argument)
    {
        foreach (var link in Links)
            TargetOf(link, name).Alive?.Send(link.TargetFunction, argument);
    }

    [Callable, TriggerFunction]
    public void ActivateGameObject() => Host.Active = true;

    [Callable, TriggerFunction]
    public void ActivateGameObjectUpdateTimelines() => Host.Active = true;

    [Callable, TriggerFunction]
    public void DeactivateGameObject() => Host.Active = false;

    /// <summary>
    /// The event name must match in full, brackets included. A null result, for another event, a
    /// function that is not permitted or a target that is gone, makes the callers skip the link.
    /// </summary>
    static SceneObject? TargetOf(TriggerLink link, string name) =>
        link.TriggerEvent == name && Operations.Contains(link.TargetFunction) ? link.TargetComponent.Alive?.Host : null;
}
