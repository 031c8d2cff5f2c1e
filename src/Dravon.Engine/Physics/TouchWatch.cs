/*
 * Compares what a script's colliders touch now with what they touched at the last look, and calls
 * the script's hooks for the difference. For makes a watch where the class has hooks, Switch
 * enters it in the shared list or takes it out, and ReportAll goes through that list. For each
 * watch Report first looks, which swaps the present and former lists and fills the present ones
 * anew, and only then calls hooks. So no hook runs while the lists or the shared query buffer are
 * being filled.
 */
using System.Reflection;
using Jitter2.Collision;
using Jitter2.Dynamics;

namespace Dravon.Engine;

/// <summary>
/// Finds the triggers and contacts of one script that has hooks for them. Colliders that no such script listens to
/// cost nothing, however many of them overlap.
/// </summary>
sealed class TouchWatch(Script script, bool triggers, bool contacts)
{
    /// <summary>
    /// Reflection runs once for each class; later scripts of that class take the answer from here.
    /// </summary>
    static readonly Dictionary<Type, (bool Triggers, bool Contacts)> HooksByClass = [];
    static readonly List<TouchWatch> Watching = [];
    static readonly List<IDynamicTreeProxy> Nearby = [];

    /// <summary>
    /// Contacts that the present look found and the one before did not.
    /// </summary>
    readonly List<Contact> begun = [];
    List<(Collider Own, Collider Other)> inside = [], wasInside = [], touching = [], wasTouching = [];

    // The script was switched since the last look: what it touched before is no longer its business.
    bool forget;

    /// <summary>Null if the script's class has none of the hooks.</summary>
    public static TouchWatch? For(Script script)
    {
        var type = script.GetType();
        if (!HooksByClass.TryGetValue(type, out var hooks))
        {
            // A class that overrides a single trigger hook gets the whole search for triggers, as
            // the three hooks share their lists.
            HooksByClass[type] = hooks = (
                Overrides(type, "OnTriggerEntered", typeof(Collider))
                    || Overrides(type, "OnTriggerStayed", typeof(Collider))
                    || Overrides(type, "OnTriggerLeft", typeof(Collider)),
                Overrides(type, "OnContact", typeof(Contact)));
        }

        return hooks == default ? null : new TouchWatch(script, hooks.Triggers, hooks.Contacts);
    }

    public static void ReportAll()
    {
        // A hook may switch scripts on or off, which changes Watching, and a list must not change
        // while it is enumerated. So the round runs over a copy.
        using var watches = new Scratch<TouchWatch>();
        watches.List.AddRange(Watching);
        foreach (var watch in watches.List)
            watch.Report();
    }

    public void Switch(bool on)
    {
        if (on)
            Watching.Add(this);
        else
            Watching.Remove(this);
        // Set in both directions. It silences the rest of a report that is under way, and the next
        // look then drops the former pairs: what still overlaps is entered anew, and nothing old
        // is left.
        forget = true;
    }

    static bool Overrides(Type type, string hook, Type argument) =>
        type.GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic, [argument])?.DeclaringType
            != typeof(Script);

    static bool Overlap(Solid a, Solid b) => (a, b) switch
    {
        (MeshSolid mesh, _) => mesh.Overlaps(b),
        (_, MeshSolid mesh) => mesh.Overlaps(a),
        _ => NarrowPhase.Overlap(
            a, b, a.RigidBody.Orientation, b.RigidBody.Orientation, a.RigidBody.Position, b.RigidBody.Position),
    };

    void Report()
    {
        if (!script.ActiveAndEnabled)
            return;

        Simulation.Settle();
        Look();
        foreach (var pair in inside)
        {
            // A pair that overlaps in two looks and is gone in the third gets entered and stayed,
            // then stayed, then left.
            if (!wasInside.Contains(pair))
                Tell(static (s, other) => s.TellTriggerEntered(other), pair.Other, pair.Other);
            Tell(static (s, other) => s.TellTriggerStayed(other), pair.Other, pair.Other);
        }

        foreach (var pair in wasInside)
        {
            if (!inside.Contains(pair))
                Tell(static (s, other) => s.TellTriggerLeft(other), pair.Other, pair.Other);
        }

        foreach (var contact in begun)
            Tell(static (s, c) => s.TellContact(c), contact, contact.Other);
    }

    // A hook may have put either side away: a bullet that hit the first collider must not also hit the second.
    void Tell<T>(Action<Script, T> hook, T argument, Collider other)
    {
        if (!forget && other != null)
            script.Tell(hook, argument, "trigger or contact hook");
    }

    void Look()
    {
        (inside, wasInside, touching, wasTouching) = (wasInside, inside, wasTouching, touching);
        // After the swap these two still hold the pairs of the look before last.
        inside.Clear();
        touching.Clear();
        begun.Clear();
        if (forget)
        {
            wasInside.Clear();
            wasTouching.Clear();
            forget = false;
        }

        for (var part = script.Transform.FirstPart; !ReferenceEquals(part, null); part = part.NextPart)
        {
            // A collider whose body sits on the script's own object is skipped here, because the
            // body's list below brings it. Looked at twice, its pairs would be told twice.
            if (part is Collider { IsSimulated: true } collider
                && !ReferenceEquals(collider.Owner.Alive?.Host, script.Host))
                LookFrom(collider);
            if (part is not Body body)
                continue;

            foreach (var carried in body.Colliders)
                LookFrom(carried);
        }
    }

    void LookFrom(Collider own)
    {
        if (triggers)
            FindTriggers(own, own.Solid!);
        if (!contacts)
            return;

        // These are the contacts of the whole body, so FindContact must pick out those of this
        // collider.
        foreach (var arbiter in own.Solid!.RigidBody.Contacts)
            FindContact(own, arbiter);
    }

    void FindTriggers(Collider own, Solid solid)
    {
        Nearby.Clear();
        // The tree compares only bounding boxes; the exact and dearer Overlap comes last, for
        // pairs that pass the other tests.
        Simulation.World.DynamicTree.Query(Nearby, solid.WorldBoundingBox);
        foreach (var proxy in Nearby)
        {
            var other = ((Solid)proxy).Collider;
            if ((own.IsTrigger || other.IsTrigger) && other.Host != own.Host && Simulation.MayMeet(own, other)
                && Overlap(solid, (Solid)proxy))
            {
                inside.Add((own, other));
            }
        }
    }

    void FindContact(Collider own, Arbiter arbiter)
    {
        ref var data = ref arbiter.Handle.Data;
        // The own body may be either side of the arbiter; the other body's shapes and the sign of
        // the normal depend on which.
        var first = arbiter.Body1 == own.Solid!.RigidBody;
        var (key1, key2) = (data.Key.Key1, data.Key.Key2);
        if (!own.Solid.Owns(key1) && !own.Solid.Owns(key2))
            return;

        foreach (var shape in (first ? arbiter.Body2 : arbiter.Body1).Shapes)
        {
            var solid = (Solid)shape;
            var other = solid.Collider;
            // Several arbiters may join the same two colliders; the pair counts once in a look.
            if ((!solid.Owns(key1) && !solid.Owns(key2)) || touching.Contains((own, other)))
                continue;

            touching.Add((own, other));
            // The pair is already noted in touching, so a lasting contact stays known without
            // being told again.
            if (wasTouching.Contains((own, other)))
                continue;

            // The offset is relative to Body1, whichever side is the own one.
            var point = (Vector3)arbiter.Body1.Position + (Vector3)data.Contact0.RelativePosition1;
            var normal = (Vector3)data.Contact0.Normal * (first ? -1 : 1);
            // Velocity of the other as seen from the own collider, before the step changed it. A
            // side without a body counts as still: own at 5 along X against a wall gives -5.
            var closing =
                (other.Owner.Alive?.VelocityBeforeStep ?? default) - (own.Owner.Alive?.VelocityBeforeStep ?? default);
            begun.Add(new(own, other, point, normal, closing));
        }
    }
}
