namespace Dravon;

/// <summary>The side of a hit that takes the damage.</summary>
public sealed partial class DamageReceiver : DamageHandlerBase
{
    public void ParseReceiver(DamageElement element, string modifiers) => Element = element;
}
