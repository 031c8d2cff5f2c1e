namespace Dravon.Engine;

/// <summary>
/// A movement: tracks for bones by name, curves for other values, and events. Times in it are shares of its length.
/// </summary>
public sealed class Clip : EngineObject
{
    /// <summary>The bone whose movement is root motion. Clips do not pose it.</summary>
    public const string RootBone = "GameRoot";

    public float Length { get; internal set => field = MathF.Max(value, 0.001f); } = 1;

    /// <summary>If the clip does not say, controllers loop it and a clip player plays it once.</summary>
    public bool? Loop { get; internal set; }

    internal List<BoneTrack> Bones { get; private init; } = [];

    internal List<ValueCurve> Curves { get; private init; } = [];

    /// <summary>In the order of their times.</summary>
    internal List<ClipEvent> Events { get; private init; } = [];

    /// <summary>Its rotations count from the bone's rest.</summary>
    internal BoneTrack? Root { get; set; }

    /// <summary>
    /// Root motion at an even pace, on top of <see cref="Root"/>; so is <see cref="Turn"/>, in degrees.
    /// </summary>
    internal Vector3 Travel { get; set; }

    internal float Turn { get; set; }

    /// <summary>In an adding layer, the clip whose first frame means "no change"; by itself its own.</summary>
    internal Clip? Reference { get; set; }

    /// <summary>Where within one pass a time lies that counts passes.</summary>
    internal static float ShareAt(double time, bool loop) =>
        (float)(loop ? time - Math.Floor(time) : Math.Clamp(time, 0, 1));

    internal Clip Derive() => new()
    {
        Length = Length,
        Loop = Loop,
        Bones = [.. Bones],
        Curves = [.. Curves],
        Events = [.. Events],
        Root = Root,
        Travel = Travel,
        Turn = Turn,
        Reference = Reference,
    };

    /// <summary>The root's way between two times that count passes, in its axes at the first.</summary>
    internal RootStep RootMotion(double from, double to, bool loop)
    {
        const int MostPasses = 16;

        if (Root == null && Travel == default && Turn == 0)
            return RootStep.None;

        var (share, step) = (ShareAt(from, loop), RootStep.None);
        var passes = loop ? (int)Math.Clamp(Math.Floor(to) - Math.Floor(from), -MostPasses, MostPasses) : 0;
        for (var i = 0; i < Math.Abs(passes); i++)
            (step, share) = (step.Then(Between(share, passes > 0 ? 1 : 0)), passes > 0 ? 0 : 1);
        return step.Then(Between(share, ShareAt(to, loop)));
    }

    /// <summary>
    /// Adds the events from the first time up to just before the second; at a clip's end, all that are left.
    /// </summary>
    internal void CollectEvents(double from, double to, bool loop, List<ClipEvent> due)
    {
        if (Events.Count == 0 || to <= from || (!loop && from >= 1))
            return;

        // However many passes a step skips, an event comes at most twice.
        var lastPass = loop ? Math.Floor(to) : 0;
        for (var pass = loop ? Math.Max(Math.Floor(from), lastPass - 1) : 0; pass <= lastPass; pass++)
        {
            foreach (var clipEvent in Events)
            {
                var at = pass + clipEvent.At;
                if (at >= from && (at < to || to >= pass + 1))
                    due.Add(clipEvent);
            }
        }
    }

    RootStep Between(float from, float to)
    {
        var (start, end) = (RootAt(from), RootAt(to));
        var back = Quaternion.Conjugate(start.Turn);
        return new(back * (end.Way - start.Way), back * end.Turn);
    }

    RootStep RootAt(float share)
    {
        var pose = BonePose.Unmoved;
        Root?.Sample(share, ref pose);
        var turn = pose.Rotation.Normalized;
        return new(pose.Position + Travel * share, Turn == 0 ? turn : Quaternion.Euler(0, Turn * share, 0) * turn);
    }
}

/// <summary>A call by name at a share of a clip.</summary>
sealed record ClipEvent(float At, string Method, object? Argument)
{
    /// <summary>To the animated object, and to the nearest one above it that answers.</summary>
    public void Send(SceneObject animated)
    {
        if (animated == null)
            return;

        animated.Send(Method, Argument);
        var above = animated.Transform.Parent;
        while (above != null && !above.Host.Send(Method, Argument))
            above = above.Parent;
    }
}

/// <summary>A number that a clip changes over its length.</summary>
sealed record ValueCurve(ValueTarget Target, KeyCurve Keys);

/// <summary>
/// A member of a component below the animated object; without a component, a parameter of the controller.
/// </summary>
readonly record struct ValueTarget(string Member, Type? Component = null, string Object = "");
