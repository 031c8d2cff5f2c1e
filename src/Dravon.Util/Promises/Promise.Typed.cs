namespace QOR;

/// <summary>A value that comes later, or the code of its failure. Nothing here ever throws.</summary>
public sealed class Promise<T>() : PromiseBase(
    PromiseError.ExceptionInvokingHandler, PromiseError.ExceptionInvokingHandler), IPromise<T>, IPendingPromise<T>
{
    T resolveValue = default!;

    /// <param name="resolver">Called at once, with the functions that resolve and reject.</param>
    public Promise(Action<Action<T>, Action<int>> resolver) : this() => RunResolver(() => resolver(Resolve, Reject));

    public static IPromise<T> Resolved(T value) => new Promise<T>((resolve, _) => resolve(value));

    public static IPromise<T> Rejected(int error) => new Promise<T>((_, reject) => reject(error));

    /// <summary>Resolves with all values in the order of their promises, or rejects with the first that does.</summary>
    public static IPromise<IEnumerable<T>> All(params IEnumerable<IPromise<T>> promises)
    {
        var inputs = promises.ToArray();
        var values = new T[inputs.Length];
        var stored = inputs.Select((input, i) => input.Then(value =>
        {
            values[i] = value;
            return Promise.Resolved();
        }));
        return Promise.All(stored).Then(() => Promise<IEnumerable<T>>.Resolved(values));
    }

    public void Resolve(T value)
    {
        if (State == PromiseState.Pending)
            resolveValue = value;
        MarkResolved();
    }

    public void Done(Action<T>? onResolved = null, Action<int>? onRejected = null) =>
        Then(onResolved, onRejected).Catch(ReportUnhandled);

    // Overloads and not default arguments: with those, the compiler would take a returned promise for a transform.
    public IPromise<TNext> Then<TNext>(Func<T, IPromise<TNext>> onResolved) => Then(onResolved, null);

    public IPromise<TNext> Then<TNext>(Func<T, IPromise<TNext>> onResolved, Action<int>? onRejected) =>
        Chain<Promise<TNext>>(next => next.Follow(onResolved(resolveValue)), onRejected);

    public IPromise Then(Func<T, IPromise>? onResolved) => Then(onResolved, null);

    public IPromise Then(Func<T, IPromise>? onResolved, Action<int>? onRejected) => Chain<Promise>(
        next => next.Follow(onResolved == null ? Promise.Resolved() : onResolved(resolveValue)), onRejected);

    public IPromise<T> Then(Action<T>? onResolved, Action<int>? onRejected = null) => Chain<Promise<T>>(
        next =>
        {
            onResolved?.Invoke(resolveValue);
            next.Resolve(resolveValue);
        },
        onRejected);

    public IPromise<TNext> Then<TNext>(Func<T, TNext> transform) =>
        Then(value => Promise<TNext>.Resolved(transform(value)));

    public IPromise<IEnumerable<TNext>> ThenAll<TNext>(Func<T, IEnumerable<IPromise<TNext>>> chain) =>
        Then(value => Promise<TNext>.All(chain(value)));

    public IPromise ThenAll(Func<T, IEnumerable<IPromise>> chain) => Then(value => Promise.All(chain(value)));

    public IPromise<T> Catch(Action<int> onRejected) =>
        Chain<Promise<T>>(next => next.Resolve(resolveValue), error => onRejected(error));

    /// <summary>Settles as the other does.</summary>
    internal void Follow(IPromise<T> other) => other.Then(Resolve, Reject);
}
