/*
 * Drives timed changes of numbers, vectors, colours and transforms, all carried as a Vector4 that
 * a callback unpacks. Creating a tween puts it in a shared list, so it needs no start call;
 * AdvanceAll then moves it on by the clock's delta. Ending or cancelling only clears Running, and
 * AdvanceAll sweeps such entries out after its loop. As a Wait it holds a routine until it ends,
 * whether by completion or by Cancel.
 */
namespace Dravon.Engine;

/// <summary>Moves a value from one end to the other in scaled time. It ends with its object.</summary>
public sealed class Tween : Wait
{
    static readonly List<Tween> All = [];
    static int lastId;

    readonly Action<Vector4> apply;
    readonly float seconds;
    Vector4 from;
    Vector4 to;
    Func<float, float>? ease;
    Action? done;
    float time;

    Tween(SceneObject on, Vector4 from, Vector4 to, float seconds, Action<Vector4> apply)
    {
        (Target, this.from, this.to, this.seconds, this.apply) = (on, from, to, seconds, apply);
        All.Add(this);
    }

    /// <summary>From 1 upwards.</summary>
    public int Id { get; } = ++lastId;

    public SceneObject Target { get; }

    /// <summary>
    /// Depends on the target too, so a tween whose object is gone counts as ended without a call to
    /// Cancel.
    /// </summary>
    public bool Running { get => field && Target != null; private set; } = true;

    public bool IsLocalMove { get; private set; }

    public override bool Holds => Running;

    /// <summary>A single number is its X.</summary>
    public Vector3 From
    {
        get => from.AsVector3();
        // Keeps W and the elapsed time, so a change on the way shows at the next advance, at the
        // share already reached.
        set => from = new Vector4(value, from.W);
    }

    public Vector3 To
    {
        get => to.AsVector3();
        set => to = new Vector4(value, to.W);
    }

    public static Tween Value(SceneObject on, float from, float to, float seconds, Action<float> each) =>
        new(on, new Vector4(from, 0, 0, 0), new Vector4(to, 0, 0, 0), seconds, v => each(v.X));

    public static Tween Value(SceneObject on, Vector2 from, Vector2 to, float seconds, Action<Vector2> each) =>
        new(on, from.AsVector4(), to.AsVector4(), seconds, v => each(v.AsVector2()));

    public static Tween Value(SceneObject on, Vector3 from, Vector3 to, float seconds, Action<Vector3> each) =>
        new(on, from.AsVector4(), to.AsVector4(), seconds, v => each(v.AsVector3()));

    public static Tween Value(SceneObject on, Colour from, Colour to, float seconds, Action<Colour> each) =>
        new(on, from, to, seconds, v => each(v));

    public static Tween Move(SceneObject what, Vector3 to, float seconds, bool local = false)
    {
        // The start is read here, at the call, so a later Delay does not make it pick up where the
        // object is by then.
        var place = what.Transform;
        var tween = local
            ? Value(what, place.LocalPosition, to, seconds, v => place.LocalPosition = v)
            : Value(what, place.Position, to, seconds, v => place.Position = v);
        tween.IsLocalMove = local;
        return tween;
    }

    /// <summary>To these Euler angles, each the short way round.</summary>
    public static Tween Turn(SceneObject what, Vector3 to, float seconds, bool local = false)
    {
        var place = what.Transform;
        var from = local ? place.LocalEulerAngles : place.EulerAngles;
        // From 350 to 10 the way is +20, so the tween runs up to 370 rather than back through 180.
        var way =
            new Vector3(Maths.DeltaAngle(from.X, to.X), Maths.DeltaAngle(from.Y, to.Y), Maths.DeltaAngle(from.Z, to.Z));
        return Value(
            what, from, from + way, seconds, local ? v => place.LocalEulerAngles = v : v => place.EulerAngles = v);
    }

    public static Tween Scale(SceneObject what, Vector3 to, float seconds) =>
        Value(what, what.Transform.LocalScale, to, seconds, v => what.Transform.LocalScale = v);

    public static Tween? ById(int id)
    {
        foreach (var tween in All)
        {
            // An ended tween stays listed until the next sweep, hence the test of Running.
            if (tween.Id == id && tween.Running)
                return tween;
        }

        return null;
    }

    public static bool AnyOn(SceneObject what)
    {
        foreach (var tween in All)
        {
            if (tween.Running && tween.Target == what)
                return true;
        }

        return false;
    }

    public static void CancelAll(SceneObject what)
    {
        foreach (var tween in All)
        {
            // Cancel leaves the list as it is, so this loop is not disturbed, nor is AdvanceAll
            // when a callback calls this.
            if (tween.Target == what)
                tween.Cancel();
        }
    }

    public Tween Ease(Func<float, float> curve)
    {
        ease = curve;
        return this;
    }

    public Tween Delay(float delay)
    {
        // Time below 0 is the delay still to run, and nothing is applied meanwhile. A second call
        // replaces the first and sets the progress back.
        time = -delay;
        return this;
    }

    /// <summary>Runs after the last value; not if the tween is cancelled.</summary>
    public Tween Then(Action action)
    {
        done += action;
        return this;
    }

    public void Cancel() => Running = false;

    internal static void AdvanceAll()
    {
        if (Clock.Delta == 0)
            return;

        // Callbacks may add tweens, which would break a foreach. The count is taken beforehand, so
        // new ones first move in the next call.
        for (int i = 0, count = All.Count; i < count; i++)
        {
            var tween = All[i];
            try
            {
                if (tween.Running)
                    tween.Advance();
            }
            catch (Exception e)
            {
                // A failing callback ends its own tween only; the rest still advance.
                tween.Cancel();
                Log.Error($"{tween.Target}: tween", e);
            }
        }

        All.RemoveAll(static tween => !tween.Running);
    }

    internal static void Reset()
    {
        All.Clear();
        lastId = 0;
    }

    void Advance()
    {
        time += Clock.Delta;
        if (time < 0)
            return;

        if (!Clock.Reached(time, seconds))
        {
            var share = time / seconds;
            apply(Vector4.Lerp(from, to, ease == null ? share : ease(share)));
            return;
        }

        // The end is applied exactly, without asking the curve. The callback may cancel the tween,
        // and then the Then actions must not run.
        apply(to);
        if (!Running)
            return;

        // Cleared before the actions run, so they already see this tween as ended, and one that
        // throws cannot make it run again.
        Running = false;
        done?.Invoke();
    }
}
