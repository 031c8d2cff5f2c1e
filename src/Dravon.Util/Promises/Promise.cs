namespace QOR;

/// <summary>The outcome of work that ends later: done, or failed with a code. Nothing here ever throws.</summary>
public sealed class Promise()
    : PromiseBase(PromiseError.ExceptionInvokingResolveHandler, PromiseError.ExceptionInvokingRejectHandler),
        IPromise, IPendingPromise
{
    /// <param name="resolver">Called at once, with the functions that resolve and reject.</param>
    public Promise(Action<Action, Action<int>> resolver) : this() => RunResolver(() => resolver(Resolve, Reject));

    /// <summary>Rejections that have reached the <c>Done</c> of any promise, which is the sender.</summary>
    public static event EventHandler<ErrorEventArgs>? UnhandledError;

    public static IPromise Resolved() => new Promise((resolve, _) => resolve());

    public static IPromise Rejected(int error) => new Promise((_, reject) => reject(error));

    /// <summary>Resolves after the last of them, or rejects with the first that does.</summary>
    public static IPromise All(params IEnumerable<IPromise> promises)
    {
        var inputs = promises.ToArray();
        if (inputs.Length == 0)
            return Resolved();

        var result = new Promise();
        var left = inputs.Length;
        foreach (var input in inputs)
            input.Catch(RejectOnce).Done(CountDown);
        return result;

        void RejectOnce(int error)
        {
            if (result.State == PromiseState.Pending)
                result.Reject(error);
        }

        void CountDown()
        {
            if (--left == 0)
                result.Resolve();
        }
    }

    /// <summary>Calls each function once the promise of the one before has resolved.</summary>
    public static IPromise Sequence(params IEnumerable<Func<IPromise>> functions) =>
        functions.Aggregate(Resolved(), (chain, next) => chain.Then(next));

    public void Resolve() => MarkResolved();

    public void Done(Action? onResolved = null, Action<int>? onRejected = null) =>
        Then(onResolved, onRejected).Catch(ReportUnhandled);

    public IPromise<TNext> Then<TNext>(Func<IPromise<TNext>> onResolved, Action<int>? onRejected = null) =>
        Chain<Promise<TNext>>(next => next.Follow(onResolved()), onRejected);

    public IPromise Then(Func<IPromise>? onResolved, Action<int>? onRejected = null) =>
        Chain<Promise>(next => next.Follow(onResolved == null ? Resolved() : onResolved()), onRejected);

    public IPromise Then(Action? onResolved, Action<int>? onRejected = null) => Chain<Promise>(
        next =>
        {
            onResolved?.Invoke();
            next.Resolve();
        },
        onRejected);

    public IPromise ThenAll(Func<IEnumerable<IPromise>> chain) => Then(() => All(chain()));

    public IPromise<IEnumerable<TNext>> ThenAll<TNext>(Func<IEnumerable<IPromise<TNext>>> chain) =>
        Then(() => Promise<TNext>.All(chain()));

    public IPromise ThenSequence(Func<IEnumerable<Func<IPromise>>> chain) => Then(() => Sequence(chain()));

    public IPromise Catch(Action<int> onRejected) => Chain<Promise>(next => next.Resolve(), error => onRejected(error));

    internal static void RaiseUnhandledError(object sender, int error) =>
        UnhandledError?.Invoke(sender, new ErrorEventArgs(error));

    /// <summary>Settles as the other does.</summary>
    internal void Follow(IPromise other) => other.Then(Resolve, Reject);

    /// <summary>The code of a rejection that nobody has handled.</summary>
    public sealed class ErrorEventArgs(int error) : EventArgs
    {
        public int Error => error;
    }
}
