/*
 * Wraps a routine in a result holder whose constructor already runs it on the script; both methods
 * act alike.
 */
namespace Dravon;

/// <summary>Starts routines that have a result.</summary>
public static class MonoBehaviourExt
{
    public static Coroutine<T> StartCoroutine<T>(this Script script, IEnumerator<object?> routine) =>
        new(script, routine);

    public static Coroutine<T> StartCoroutineExt<T>(this Script script, IEnumerator<object?> routine) =>
        new(script, routine);
}
