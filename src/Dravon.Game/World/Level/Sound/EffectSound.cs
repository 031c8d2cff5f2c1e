namespace Dravon;

/// <summary>Plays a sound each time its object is shown.</summary>
public sealed class EffectSound : Script
{
    [RefersTo(NameKind.Sound)]
    public string Event = "";

    protected override void OnEnabled() => Audio.Post(Event, Host);
}
