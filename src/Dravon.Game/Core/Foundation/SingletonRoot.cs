namespace Dravon;

/// <summary>Marks the object under which all services live.</summary>
public sealed class SingletonRoot : Script
{
    protected override void OnDestroyed() => SingletonGlobals.OnDestroySingletonRoot();
}
