namespace Dravon.Engine;

/// <summary>A borrowed list for one call. Hooks may run meanwhile and borrow their own.</summary>
public readonly struct Scratch<T> : IDisposable
{
    static readonly Stack<List<T>> Idle = [];

    public Scratch() => List = Idle.TryPop(out var list) ? list : [];

    public List<T> List { get; }

    public void Dispose()
    {
        List.Clear();
        Idle.Push(List);
    }
}
