namespace Dravon;

/// <summary>Lets a link play the clip on its object, or the first one below.</summary>
public sealed class TriggerAnimation : Trigger
{
    [Callable, TriggerFunction]
    public void PlayDefaultAnimation() => Host.Below<ClipPlayer>(inactive: false).Alive?.Play();
}
