namespace Dravon;

/// <summary>Raises events for the <see cref="TriggerLinks"/> on its object.</summary>
public abstract class Trigger : Script
{
    protected TriggerLinks TriggerLinksComponent => field = field.Alive ?? Host.GetOrAdd<TriggerLinks>();
}
