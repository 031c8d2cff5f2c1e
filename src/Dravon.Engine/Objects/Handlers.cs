namespace Dravon.Engine;

/// <summary>
/// The handlers of an engine event. One that fails is logged and the others still run; one whose object was
/// destroyed is dropped. Handlers may come and go while the event is raised.
/// </summary>
public sealed class Handlers<T>
{
    Action<T>[] all = [];

    public void Add(Action<T>? handler)
    {
        if (handler != null)
            all = [.. all, handler];
    }

    public void Remove(Action<T>? handler)
    {
        var at = Array.LastIndexOf(all, handler);
        if (at >= 0)
            all = [.. all.AsSpan(0, at), .. all.AsSpan(at + 1)];
    }

    public void Clear() => all = [];

    public void Raise(T argument)
    {
        foreach (var handler in all)
        {
            if (handler.Target is EngineObject { Gone: true })
            {
                Remove(handler);
                continue;
            }

            try
            {
                handler(argument);
            }
            catch (Exception e)
            {
                Log.Error($"{handler.Target}: {handler.Method.Name}", e);
            }
        }
    }
}
