namespace Dravon;

/// <summary>Stands beside a stack panel and passes its "OnReordered" on to another object.</summary>
public sealed class UIOnReorderedForwarder : Script
{
    public SceneObject? Target;

    [Callable]
    public void OnReordered() => Target.Alive?.Send(nameof(OnReordered));
}
