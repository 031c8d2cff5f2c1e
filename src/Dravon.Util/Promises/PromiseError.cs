namespace QOR;

/// <summary>The codes with which promises reject by themselves. Callers keep to positive ones.</summary>
public enum PromiseError
{
    None = 0,
    ExceptionResolvingPromise = -1,

    /// <summary>Either handler of a promise with a value has failed.</summary>
    ExceptionInvokingHandler = -2,
    ExceptionInvokingResolveHandler = -3,
    ExceptionInvokingRejectHandler = -4,
    ResolveNonPendingPromise = -5,
    RejectNonPendingPromise = -6,
}
