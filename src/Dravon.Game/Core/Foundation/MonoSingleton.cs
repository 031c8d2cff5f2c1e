namespace Dravon;

/// <summary>The one component of its kind that content places; it lives as long as its scene.</summary>
/// <remarks>Who overrides <c>OnDestroyed</c> calls the base.</remarks>
public abstract class MonoSingleton<T> : MonoSingletonBase where T : MonoSingleton<T>
{
    static T? instance;

    static MonoSingleton() => GameLoop.OnReset(() => instance = null);

    /// <summary>Null while none is loaded: code that can run without one asks <see cref="ValidInstance"/>.</summary>
    public static T Instance
    {
        get
        {
            if (instance == null)
                Search();
            return instance!;
        }
    }

    /// <summary>The instance if it has been found already. Never searches.</summary>
    public static T? CachedInstance => instance == null ? null : instance;

    /// <param name="canCreate">Whether to search for one that has not been found yet.</param>
    public static bool ValidInstance(bool canCreate = true) => (canCreate ? Instance : instance) != null;

    protected override void OnDestroyed()
    {
        if (!ReferenceEquals(instance, this))
            return;

        SingletonGlobals.OnSingletonDestroy(this);
        instance = null;
    }

    static void Search()
    {
        // One that was never active goes without a word, and so is still registered.
        if (!ReferenceEquals(instance, null))
            SingletonGlobals.OnSingletonDestroy(instance);

        instance = SceneObject.First<T>();

        // An inactive one counts only below a parent. One in a template never does: it would hide every live one.
        if (instance == null)
            instance = Array.Find(SceneObject.All<T>(), static candidate => candidate.Transform.Parent != null);
        if (instance != null)
            SingletonGlobals.OnSingletonCreate(instance);
    }
}
