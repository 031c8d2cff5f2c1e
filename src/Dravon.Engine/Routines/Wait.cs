namespace Dravon.Engine;

/// <summary>What a routine yields. A class of its own overrides <see cref="Holds"/>.</summary>
public class Wait
{
    /// <summary>Until the routines' phase of the next step. Yielding null means the same.</summary>
    public static readonly Wait Frame = new();

    /// <summary>Until everything has been drawn.</summary>
    public static readonly Wait EndOfFrame = new();

    /// <summary>Until after the next step of physics.</summary>
    public static readonly Wait Fixed = new();

    // A time span holds no state, so the usual ones are made once and shared.
    static readonly Span?[] RecentSpans = new Span?[64];

    /// <summary>Asked once a step for every routine that waits; they go on when it is false.</summary>
    public virtual bool Holds => false;

    /// <summary>Scaled time, counted from the yield; at least until the next step.</summary>
    public static Wait Seconds(float seconds) => SpanOf(seconds, real: false);

    public static Wait RealSeconds(float seconds) => SpanOf(seconds, real: true);

    /// <summary>
    /// Work on another thread. A set clock stands still for it, so that the machine's speed does not decide how many
    /// steps it takes.
    /// </summary>
    public static Wait For(Task task)
    {
        if (Clock.IsSet)
            Task.WaitAny(task);
        return While(() => !task.IsCompleted);
    }

    public static Wait While(Func<bool> test) => new Condition(test);

    /// <summary>Runs the inner steps as part of the routine that yields this: they end with it.</summary>
    public static Wait For(Steps inner) => new Nested(inner);

    static Span SpanOf(float seconds, bool real)
    {
        ref var span = ref RecentSpans[(uint)HashCode.Combine(seconds, real) % RecentSpans.Length];
        if (span == null || span.Length != seconds || span.Real != real)
            span = new Span(seconds, real);
        return span;
    }

    internal sealed class Span(float length, bool real) : Wait
    {
        public float Length => length;

        public bool Real => real;
    }

    internal sealed class Nested(Steps inner) : Wait
    {
        public Steps Inner => inner;
    }

    sealed class Condition(Func<bool> test) : Wait
    {
        public override bool Holds => test();
    }
}
