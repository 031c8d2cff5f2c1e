namespace Dravon;

/// <summary>A variable of one type of value, registered from its construction until it is disposed.</summary>
public class NamedVariableType<T> : NamedVariableBase, IDisposable
{
    /// <param name="name">Without one, or with one that is taken, the variable works but cannot be found.</param>
    public NamedVariableType(string? name = null) : base(name ?? "", typeof(T))
    {
        if (name != null)
            NamedVariableManager.Instance.Register<T>(this);
    }

    public event NamedVariableChangedNotification<T>? ChangedNotification;

    public virtual T Value
    {
        get => default!;
        set { }
    }

    public static implicit operator NamedVariableType<T>?(string name) => Get(name);

    public static NamedVariableType<T>? Get(string name) => NamedVariableManager.Instance.Get<T>(name);

    /// <summary>However often it is registered, a callback is told once.</summary>
    public void RegisterChangedNotification(NamedVariableChangedNotification<T> callback) =>
        ChangedNotification = ChangedNotification - callback + callback;

    public void RemoveChangedNotification(NamedVariableChangedNotification<T> callback) =>
        ChangedNotification -= callback;

    public virtual void Dispose()
    {
        if (NamedVariableManager.ValidInstance)
            NamedVariableManager.Instance.DeRegister<T>(this);
    }

    protected bool Holds(T value) => EqualityComparer<T>.Default.Equals(Value, value);

    protected void NotifyChanged(T oldValue) => ChangedNotification?.Invoke(Name, Value, oldValue);
}
