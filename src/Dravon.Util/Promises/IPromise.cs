namespace QOR;

/// <summary>An outcome that comes later. Rejections travel down a chain; only <c>Finally</c> stops them.</summary>
public interface IPromise
{
    /// <summary>Closes a chain: a rejection that gets here goes to <see cref="Promise.UnhandledError"/>.</summary>
    void Done(Action? onResolved = null, Action<int>? onRejected = null);

    IPromise<TNext> Then<TNext>(Func<IPromise<TNext>> onResolved, Action<int>? onRejected = null);

    IPromise Then(Func<IPromise>? onResolved, Action<int>? onRejected = null);

    IPromise Then(Action? onResolved, Action<int>? onRejected = null);

    IPromise ThenAll(Func<IEnumerable<IPromise>> chain);

    IPromise<IEnumerable<TNext>> ThenAll<TNext>(Func<IEnumerable<IPromise<TNext>>> chain);

    IPromise ThenSequence(Func<IEnumerable<Func<IPromise>>> chain);

    IPromise Finally(Action onComplete);

    IPromise Finally(Func<IPromise> onComplete);

    IPromise<TNext> Finally<TNext>(Func<IPromise<TNext>> onComplete);

    /// <summary>Hears of a rejection and passes it on.</summary>
    IPromise Catch(Action<int> onRejected);
}
