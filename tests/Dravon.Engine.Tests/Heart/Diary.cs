/*
 * Provides scripts that tests attach to objects or name in content files to observe the engine.
 * Diary adds a line for each hook to one static list, which Take returns as text and empties, so a
 * test reads the order of events across all objects. Its fields cover the kinds of values that
 * loading and copying must handle.
 */
namespace Dravon.Engine.Tests;

/// <summary>Writes down every hook it gets, with its object's name.</summary>
public class Diary : Script
{
    public static readonly List<string> Lines = [];

    public int Number;
    public SceneObject? Friend;
    public List<Page> Pages = [];
    public Vector3[] Corners = [];

    /// <summary>
    /// The setter changes the value, which reveals whether loading or copying went through it.
    /// </summary>
    public string Motto { get; set => field = value.ToUpperInvariant(); } = "";

    /// <summary>
    /// Copies begin with 0 here, whatever the original holds.
    /// </summary>
    [Runtime]
    public int Visits { get; set; }

    /// <summary>Everything written since the last call.</summary>
    public static string Take()
    {
        var text = string.Join(", ", Lines);
        Lines.Clear();
        return text;
    }

    protected override void OnCreated() => Note("created");

    protected override void OnEnabled() => Note("enabled");

    protected override void OnStarted() => Note("started");

    protected override void OnStep() => Note("step");

    protected override void OnLateStep() => Note("late");

    protected override void OnDisabled() => Note("disabled");

    protected override void OnDestroyed() => Note("destroyed");

    /// <summary>
    /// Send can reach this method by name, though it is private; Note lacks the mark and is
    /// refused.
    /// </summary>
    [Callable]
    void Hit(float strength) => Note($"hit {strength}");

    void Note(string what) => Lines.Add($"{Name} {what}");

    public sealed class Page
    {
        public Colour Ink;
        public Diary? About;
    }
}

/// <summary>
/// Inherits all hooks but steps before a plain Diary, in both the step and late rounds.
/// </summary>
[StepOrder(-5)]
public sealed class EarlyDiary : Diary;

/// <summary>
/// Has no hooks of its own and serves as a host on which tests run Steps.
/// </summary>
public sealed class Idle : Script;
