namespace Dravon;

/// <summary>Gives one body part a receiver of its own.</summary>
public sealed class DamageHandlerCarrier : Script
{
    [Runtime] public DamageReceiver DamageHandler = new();
}
