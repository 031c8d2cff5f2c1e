namespace QOR;

/// <summary>A value that comes later. Rejections travel down a chain; only <c>Finally</c> stops them.</summary>
public interface IPromise<T>
{
    /// <summary>Closes a chain: a rejection that gets here goes to <see cref="Promise.UnhandledError"/>.</summary>
    void Done(Action<T>? onResolved = null, Action<int>? onRejected = null);

    IPromise<TNext> Then<TNext>(Func<T, IPromise<TNext>> onResolved);

    IPromise<TNext> Then<TNext>(Func<T, IPromise<TNext>> onResolved, Action<int>? onRejected);

    IPromise Then(Func<T, IPromise>? onResolved);

    IPromise Then(Func<T, IPromise>? onResolved, Action<int>? onRejected);

    /// <summary>The result resolves with the same value.</summary>
    IPromise<T> Then(Action<T>? onResolved, Action<int>? onRejected = null);

    IPromise<TNext> Then<TNext>(Func<T, TNext> transform);

    IPromise<IEnumerable<TNext>> ThenAll<TNext>(Func<T, IEnumerable<IPromise<TNext>>> chain);

    IPromise ThenAll(Func<T, IEnumerable<IPromise>> chain);

    IPromise Finally(Action onComplete);

    IPromise Finally(Func<IPromise> onComplete);

    IPromise<TNext> Finally<TNext>(Func<IPromise<TNext>> onComplete);

    /// <summary>Hears of a rejection and passes it on.</summary>
    IPromise<T> Catch(Action<int> onRejected);
}
