namespace Dravon.Tests;

/// <summary>A test in a headless loop of its own, with the sample content and a watch on the log.</summary>
public abstract class CoreTest : IDisposable
{
    private protected readonly LogWatch Logged = new();

    protected CoreTest() => Loop = Begin();

    protected LoopSession Loop { get; private set; }

    public void Dispose()
    {
        Loop.Dispose();
        Logged.Dispose();
    }

    protected static SceneObject Child(SceneObject parent, string name, params Type[] components)
    {
        var child = new SceneObject(name, components);
        child.Transform.SetParent(parent.Transform);
        return child;
    }

    protected static Steps Frames(int count, Action? then = null)
    {
        for (var i = 0; i < count; i++)
            yield return Wait.Frame;
        then?.Invoke();
    }

    /// <summary>Ends the run and begins another, as a new process would.</summary>
    protected void Restart()
    {
        Loop.Dispose();
        Loop = Begin();
    }

    static LoopSession Begin() => GameLoop.Headless(new() { Content = [Repository.Content, Repository.Samples] });
}
