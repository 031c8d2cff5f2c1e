namespace QOR;

/// <summary>A promise as its maker sees it when the work has failed.</summary>
public interface IRejectable
{
    void Reject(int error);
}

/// <summary>A promise as its maker sees it.</summary>
public interface IPendingPromise : IRejectable
{
    void Resolve();
}

/// <summary>A promise of a value as its maker sees it.</summary>
public interface IPendingPromise<in T> : IRejectable
{
    void Resolve(T value);
}
