/*
 * Steps a routine through a loop that reads two flags before each step, so outside calls act only
 * between waits.
 */
using System.Collections;

namespace Dravon;

/// <summary>A routine that can be held, let go on and ended from outside.</summary>
public sealed class ExtCoroutine(Steps coroutine) : IEnumerable<Wait?>
{
    bool abort;
    bool suspend;

    public Routine Start() => VessaExtender.Instance.Run(GetEnumerator());

    public void Abort() => abort = true;

    public void Suspend() => suspend = true;

    public void Resume() => suspend = false;

    public Steps GetEnumerator()
    {
        using var inner = coroutine;
        while (!abort)
        {
            // While held, it yields frame by frame without advancing the inner routine, so an
            // abort still ends it.
            if (suspend)
                yield return Wait.Frame;
            else if (inner.MoveNext())
                yield return inner.Current;
            else
                break;
        }
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
