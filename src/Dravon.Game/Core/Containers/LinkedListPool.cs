namespace QOR;

/// <summary>Spare nodes for linked lists that change in every step. Each loaded level empties the pool.</summary>
public static class LinkedListPool<T>
{
    static readonly LinkedList<T> Pool = new();
    static bool listening;

    static LinkedListPool() => GameLoop.OnReset(() =>
    {
        Cleanup();
        listening = false;
    });

    /// <summary>A node that holds the value and is in no list.</summary>
    public static LinkedListNode<T> Pop(T value)
    {
        if (Pool.First is not { } node)
            return new LinkedListNode<T>(value);

        Pool.RemoveFirst();
        node.Value = value;
        return node;
    }

    /// <summary>Takes the node back, out of whatever list still holds it.</summary>
    public static void Push(LinkedListNode<T> node)
    {
        if (!listening)
            EventManager.AddListener("OnSceneReady", static (_, _) => Cleanup());
        listening = true;

        node.List?.Remove(node);
        node.Value = default!;
        Pool.AddFirst(node);
    }

    public static void Cleanup() => Pool.Clear();
}
