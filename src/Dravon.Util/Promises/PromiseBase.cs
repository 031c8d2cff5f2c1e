namespace QOR;

/// <summary>What promises with and without a value share: their state, and the handlers that wait for it.</summary>
/// <remarks>Handlers run inside the call that settles the promise, or attaches them to a settled one.</remarks>
public abstract class PromiseBase : IRejectable
{
    readonly PromiseError resolveFailure, rejectFailure;
    List<Handler>? handlers;

    private protected PromiseBase(PromiseError resolveFailure, PromiseError rejectFailure) =>
        (this.resolveFailure, this.rejectFailure) = (resolveFailure, rejectFailure);

    public PromiseState State { get; private set; }

    public int RejectError { get; private set; }

    public void Reject(int error) => Settle(PromiseState.Rejected, error, PromiseError.RejectNonPendingPromise);

    public IPromise Finally(Action onComplete) => Settled().Then(onComplete);

    public IPromise Finally(Func<IPromise> onComplete) => Settled().Then(onComplete);

    public IPromise<TNext> Finally<TNext>(Func<IPromise<TNext>> onComplete) => Settled().Then(onComplete);

    private protected void MarkResolved() => Settle(PromiseState.Resolved, 0, PromiseError.ResolveNonPendingPromise);

    private protected void RunResolver(Action resolver)
    {
        try
        {
            resolver();
        }
        catch (Exception)
        {
            Reject((int)PromiseError.ExceptionResolvingPromise);
        }
    }

    /// <summary>Lets a new promise follow this one: it takes over a rejection or a handler's failure.</summary>
    private protected TDerived Chain<TDerived>(Action<TDerived> onResolved, Action<int>? onRejected)
        where TDerived : IRejectable, new()
    {
        var derived = new TDerived();
        var handler = new Handler(() => onResolved(derived), onRejected, derived);
        if (State == PromiseState.Pending)
            (handlers ??= []).Add(handler);
        else
            Run(handler, State, RejectError);
        return derived;
    }

    private protected void ReportUnhandled(int error) => Promise.RaiseUnhandledError(this, error);

    Promise Settled()
    {
        var settled = new Promise();
        Chain<Promise>(_ => settled.Resolve(), _ => settled.Resolve());
        return settled;
    }

    void Settle(PromiseState state, int error, PromiseError ifSettledBefore)
    {
        if (State != PromiseState.Pending)
        {
            (State, RejectError) = (PromiseState.Rejected, (int)ifSettledBefore);
            return;
        }

        // Those who were waiting hear the first outcome, even if one of them settles the promise again.
        var waiting = handlers;
        (State, RejectError, handlers) = (state, error, null);
        waiting?.ForEach(handler => Run(handler, state, error));
    }

    void Run(Handler handler, PromiseState outcome, int error)
    {
        try
        {
            if (outcome == PromiseState.Resolved)
            {
                handler.OnResolved();
                return;
            }

            handler.OnRejected?.Invoke(error);
            handler.Rejectable.Reject(error);
        }
        catch (Exception)
        {
            handler.Rejectable.Reject((int)(outcome == PromiseState.Resolved ? resolveFailure : rejectFailure));
        }
    }

    sealed record Handler(Action OnResolved, Action<int>? OnRejected, IRejectable Rejectable);
}
