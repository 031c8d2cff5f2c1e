using System.Runtime.ExceptionServices;

namespace Dravon;

/// <summary>A routine with a result: it ends by yielding a <typeparamref name="T"/>.</summary>
public sealed class Coroutine<T>
{
    T? returnVal;
    ExceptionDispatchInfo? failure;

    internal Coroutine(Script host, IEnumerator<object?> routine) => Routine = host.Run(Capture(routine));

    /// <summary>What others yield to wait for the result.</summary>
    public Routine Routine { get; }

    public bool Cancel { get; set; }

    /// <summary>The default until the result is there. Throws what the routine threw.</summary>
    public T? Value
    {
        get
        {
            failure?.Throw();
            return returnVal;
        }
    }

    Steps Capture(IEnumerator<object?> routine)
    {
        using var inner = routine;
        while (!Cancel && Advance(inner))
        {
            if (inner.Current?.GetType() == typeof(T))
            {
                returnVal = (T)inner.Current;
                break;
            }

            yield return inner.Current as Wait;
        }
    }

    bool Advance(IEnumerator<object?> routine)
    {
        try
        {
            return routine.MoveNext();
        }
        catch (Exception e)
        {
            failure = ExceptionDispatchInfo.Capture(e);
            return false;
        }
    }
}
