/*
 * Follows a fixed path of members and list items from an object of the owner type, one Step for
 * each. Get and Set walk the steps by reflection at each call, while Setter and Getter join them
 * into an expression tree and keep the compiled delegate. A write goes down to the last step and
 * then back up, because a struct changed on the way has to be stored in its holder again.
 */
using System.Collections;
using System.Linq.Expressions;
using System.Reflection;

namespace Dravon.Engine;

/// <summary>Reads and writes one member, or what a path of members leads to.</summary>
public sealed class Accessor
{
    readonly Type owner;
    readonly Step[] steps;
    /// <summary>
    /// Fits the T last compiled for; a request it does not fit compiles anew and replaces it.
    /// </summary>
    Delegate? setter;
    Delegate? getter;

    internal Accessor(Type owner, Step[] steps) => (this.owner, this.steps) = (owner, steps);

    public Type Type => steps[^1].Type;

    public bool CanWrite => steps[^1].Member is not PropertyInfo { CanWrite: false };

    /// <returns>Null also where the path breaks off.</returns>
    public object? Get(object on)
    {
        var at = on;
        for (var i = 0; i < steps.Length && at != null; i++)
            at = steps[i].Read(at);
        return at;
    }

    /// <summary>A list that is too short for an index grows.</summary>
    public void Set(object on, object? value) => Set(on, 0, value);

    /// <summary>Compiled at the first call; it boxes nothing.</summary>
    /// <returns>Null if the member does not take a <typeparamref name="T"/>.</returns>
    public Action<object, T>? Setter<T>()
    {
        if (setter is Action<object, T> compiled)
            return compiled;

        if (!Type.IsAssignableFrom(typeof(T)) || !CanWrite || steps[^1].Member is FieldInfo { IsInitOnly: true })
            return null;

        var (on, value) = (Expression.Parameter(typeof(object)), Expression.Parameter(typeof(T)));
        // Unbox yields a reference into the box, so the caller's boxed struct itself changes;
        // Convert would change a copy.
        var holder = owner.IsValueType ? Expression.Unbox(on, owner) : Expression.Convert(on, owner);
        var body = Assignment(holder, 0, value);
        return (Action<object, T>)(setter = Expression.Lambda<Action<object, T>>(body, on, value).Compile());
    }

    /// <returns>Null if the member is no <typeparamref name="T"/>.</returns>
    public Func<object, T>? Getter<T>()
    {
        if (getter is Func<object, T> compiled)
            return compiled;

        if (!typeof(T).IsAssignableFrom(Type) || steps[^1].Member is PropertyInfo { CanRead: false })
            return null;

        var on = Expression.Parameter(typeof(object));
        // Nests the steps, so that a.b reads ((Owner)on).a.b. Plain steps add no null check: a
        // null midway throws here, where Get returns null.
        var body = steps.Aggregate((Expression)Expression.Convert(on, owner), (at, step) => step.On(at));
        getter = Expression.Lambda<Func<object, T>>(Expression.Convert(body, typeof(T)), on).Compile();
        return (Func<object, T>)getter;
    }

    /// <returns>The holder, or the longer array that takes its place.</returns>
    object Set(object holder, int index, object? value)
    {
        var step = steps[index];
        if (index == steps.Length - 1)
            return step.Write(holder, value);

        // An index past the end of a list also reads as null and ends here; only the last step
        // makes a list grow.
        var inner = step.Read(holder)
            ?? throw new InvalidOperationException($"{step.Member?.Name ?? "an item"} is not set");
        var changed = Set(inner, index + 1, value);

        // A struct was read as a copy, and an array may have been one too.
        var writeBack = (step.Type.IsValueType || step.Type.IsArray)
            && step.Member is not PropertyInfo { CanWrite: false };
        // An instance of a class was changed in place, so its property is not set again. What
        // Write returns may be a longer array, which the level above stores.
        return writeBack ? step.Write(holder, changed) : holder;
    }

    Expression Assignment(Expression holder, int index, Expression value)
    {
        var place = steps[index].On(holder);
        if (index == steps.Length - 1)
            return steps[index].Assign(holder, Expression.Convert(value, Type));

        if (!place.Type.IsValueType)
            return Assignment(place, index + 1, value);

        // For Position.X this runs copy = holder.Position, copy.X = value, holder.Position = copy.
        // Without the last one only the local would change.
        var copy = Expression.Variable(place.Type);
        return Expression.Block(
            [copy],
            Expression.Assign(copy, place),
            Assignment(copy, index + 1, value),
            steps[index].Assign(holder, copy));
    }

    /// <summary>One member, or without one an item of a list.</summary>
    internal record Step(Type Type, MemberInfo? Member, int Index)
    {
        public virtual object? Read(object holder) =>
            Member != null
                ? MemberTable.Read(Member, holder)
                : holder is IList list && Index < list.Count ? list[Index] : null;

        public virtual object Write(object holder, object? value)
        {
            if (Member != null)
            {
                MemberTable.Write(Member, holder, value);
                return holder;
            }

            var list = (IList)holder;
            if (list is Array array && Index >= array.Length)
            {
                // An array cannot grow in place: index 4 on length 2 makes a new one of length 5,
                // returned for the level above to store.
                list = Array.CreateInstance(Type, Index + 1);
                array.CopyTo((Array)list, 0);
            }

            // With one item and index 3 this adds three, the last of which is overwritten below.
            // An array is long enough by now.
            while (Index >= list.Count)
                list.Add(Type.IsValueType ? Activator.CreateInstance(Type) : null);
            list[Index] = value;
            return list;
        }

        public virtual Expression Assign(Expression holder, Expression value) => Expression.Assign(On(holder), value);

        public virtual Expression On(Expression holder) => Member != null
            ? Expression.MakeMemberAccess(holder, Member)
            : holder.Type.IsArray
                ? Expression.ArrayAccess(holder, Expression.Constant(Index))
                : Expression.Property(holder, "Item", Expression.Constant(Index));
    }
}
