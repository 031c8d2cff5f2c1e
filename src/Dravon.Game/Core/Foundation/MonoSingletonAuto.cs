namespace Dravon;

/// <summary>A service that creates itself when it is first asked for and lives as long as the process.</summary>
/// <remarks>Who overrides <c>OnDestroyed</c> or <c>OnAppQuit</c> calls the base.</remarks>
public abstract class MonoSingletonAuto<T> : MonoSingletonBase where T : MonoSingletonAuto<T>, new()
{
    static T? instance;
    static bool applicationQuit;
    static bool creating;

    static MonoSingletonAuto() => GameLoop.OnReset(() => (instance, applicationQuit) = (null, false));

    /// <summary>Null once the quit has destroyed it: code that runs so late asks <see cref="ValidInstance"/>.</summary>
    public static T Instance
    {
        get
        {
            if (instance == null)
                Create();
            return instance!;
        }
    }

    /// <summary>Whether the service exists. Never creates it.</summary>
    public static bool ValidInstance => instance != null;

    public static void Create()
    {
        // A creation hook that asks for its own service, by whatever detour, must not make another and another.
        if (instance != null || applicationQuit || creating)
            return;

        var root = SingletonGlobals.SingletonRoot;
        var host = new SceneObject($"[{SingletonGlobals.CreateIndex}] {typeof(T)}");
        creating = true;
        try
        {
            instance = host.Add<T>();
        }
        finally
        {
            creating = false;
        }

        host.Transform.SetParent(root.Transform);
        SingletonGlobals.OnSingletonCreate(instance);
        instance.OnCreate();
    }

    /// <summary>Runs once <see cref="Instance"/> answers; <c>OnCreated</c> comes earlier and must not ask.</summary>
    protected virtual void OnCreate()
    {
    }

    protected override void OnAppQuit() => applicationQuit = true;

    protected override void OnDestroyed()
    {
        if (!ReferenceEquals(instance, this))
            return;

        SingletonGlobals.OnSingletonDestroy(this);
        instance = null;
    }
}
