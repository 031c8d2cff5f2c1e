/*
 * Each call of Apply takes a thread and a time on its clock, and sets one value on a target. The
 * first call settles the kind of target and stores the object to write to in valueTier; later
 * calls go straight to the switch, until that object is gone and the search runs again.
 * Transforms, emission rates and materials have branches of their own, while other members go
 * through a delegate built for their type. FindFault takes the same first steps of the search
 * without binding anything, so a change to how names are resolved reaches both.
 */
namespace QOR;

// Finds what the path names, once, and writes the curves' values there without boxing.
public sealed partial class TimelineAnimationProperty
{
    /// <summary>
    /// FindFault accepts exactly these types, so the list has to match the chain of writers in
    /// BindReflected.
    /// </summary>
    static readonly Type[] AnimatableTypes =
    [
        typeof(float), typeof(bool), typeof(Vector2), typeof(Vector3), typeof(Vector4), typeof(Quaternion),
        typeof(Colour), typeof(Rect),
    ];

    /// <summary>The transform, effect, material or other object that holds the value.</summary>
    object? valueTier;

    /// <summary>
    /// Set by BindReflected before it returns a holder, so it is there whenever a Reflected target
    /// has a valueTier.
    /// </summary>
    Action<float>? writeReflected;
    string shaderProperty = "";
    Vector3? eulerAngles;

    public enum RefectedTypes
    {
        /// <summary>
        /// The default, meaning not yet detected; GenCurveSetProperties replaces it once and then
        /// keeps the result.
        /// </summary>
        Unassigned,
        Reflected,
        LocalPosition,
        LocalRotation,
        LocalEulerAngles,
        LocalScale,
        ParticleSystem_EmissionRate,
        MaterialProperty,
    }

    /// <summary>The kind of target; known from the first evaluation on.</summary>
    public RefectedTypes RefectedType { get; private set; }

    /// <summary>It belongs to that target alone: when that is destroyed, nothing takes its place.</summary>
    bool NamesItsTarget => !ReferenceEquals(PropertyObject, null) || !ReferenceEquals(Object, null) || Component != null;

    /// <summary>A target that cannot be found is passed over, and looked for again the next time.</summary>
    internal void Apply(TimelineThread thread, float time)
    {
        if (valueTier.Alive == null && !GenCurveSetProperties(thread))
            return;

        switch (RefectedType)
        {
            // The transform cases read the present value first, so that components without keys go
            // back as they were.
            case RefectedTypes.LocalPosition when valueTier is Transform place:
                place.LocalPosition = EvaluateCurveValue(time, place.LocalPosition.AsVector4()).AsVector3();
                break;
            case RefectedTypes.LocalScale when valueTier is Transform place:
                place.LocalScale = EvaluateCurveValue(time, place.LocalScale.AsVector4()).AsVector3();
                break;
            case RefectedTypes.LocalRotation when valueTier is Transform place:
                place.LocalRotation = EvaluateCurveValue(time, place.LocalRotation.AsVector4()).AsQuaternion();
                break;
            case RefectedTypes.LocalEulerAngles when valueTier is Transform place:
                // Kept, because angles read back from a rotation flip over once the pitch has passed 90 degrees.
                eulerAngles = EvaluateCurveValue(time, (eulerAngles ?? place.LocalEulerAngles).AsVector4()).AsVector3();
                place.LocalEulerAngles = eulerAngles.Value;
                break;
            // The guard is needed because EvaluateCurve indexes the curves directly, and eased
            // keys read the first key.
            case RefectedTypes.ParticleSystem_EmissionRate when HasKeys(0):
                ((ParticleEffect)valueTier!).EmissionRate = EvaluateCurve(0, time);
                break;
            case RefectedTypes.MaterialProperty:
                WriteMaterial((Material)valueTier!, time);
                break;
            case RefectedTypes.Reflected:
                writeReflected!(time);
                break;
        }
    }

    /// <summary>For the content check: in play, a property that leads nowhere is passed over without a word.</summary>
    /// <returns>Null if nothing is known to be wrong.</returns>
    internal string? FindFault(TimelineThread thread)
    {
        var named = NamedComponent(thread);
        if (named == null && NamesItsTarget)
            return $"{(Object.Alive ?? thread.Host).Name} has no {Component?.Name}";
        // Only reflected paths are checked further; the other kinds pass here.
        if (DetectRefectedType(named) != RefectedTypes.Reflected)
            return null;

        var holder = HolderOf(named, thread).GetType();
        // The leading dot only chooses the thread as holder and is no part of the member path.
        return MemberTable.Path(holder, PropertyName.TrimStart('.')) switch
        {
            not { CanWrite: true } => $"{holder.Name} has no such member that can be set",
            { Type: var type } when !AnimatableTypes.Contains(type) => $"curves cannot describe a {type.Name}",
            _ => null,
        };
    }

    /// <summary>The value with its keyed components as they are at this time.</summary>
    Vector4 EvaluateCurveValue(float time, Vector4 value)
    {
        // A missing or empty curve leaves its component alone: with only the second curve keyed,
        // to 7 at this time, (1, 2, 3, 0) becomes (1, 7, 3, 0).
        EvaluateCurve(0, time, ref value.X);
        EvaluateCurve(1, time, ref value.Y);
        EvaluateCurve(2, time, ref value.Z);
        EvaluateCurve(3, time, ref value.W);
        return value;
    }

    bool GenCurveSetProperties(TimelineThread thread)
    {
        var named = NamedComponent(thread);
        if (named == null && NamesItsTarget)
            return false;

        // Once a component is stored here NamesItsTarget holds, so its loss cannot lead to the
        // fallbacks below, which take the thread's own transform or effect.
        PropertyObject = named;
        if (RefectedType == RefectedTypes.Unassigned)
            RefectedType = DetectRefectedType(PropertyObject);

        var holder = HolderOf(PropertyObject, thread);
        valueTier = RefectedType switch
        {
            RefectedTypes.Reflected => BindReflected(holder, PropertyName.TrimStart('.')),
            RefectedTypes.MaterialProperty => BindMaterial(holder),
            RefectedTypes.ParticleSystem_EmissionRate => PropertyObject.Alive ?? thread.Get<ParticleEffect>(),
            _ => PropertyObject.Alive ?? thread.Transform,
        };
        // False makes Apply skip this write and search again on its next call.
        return valueTier.Alive != null;
    }

    Component? NamedComponent(TimelineThread thread)
    {
        if (PropertyObject != null || (ReferenceEquals(Object, null) && Component == null))
            return PropertyObject.Alive;

        // Tested by reference, so an Object that was named but has been destroyed gives null and
        // not the thread's own object.
        var holder = ReferenceEquals(Object, null) ? thread.Host : Object.Alive;
        return holder.Alive?.Get(Component ?? typeof(Transform));
    }

    object HolderOf(Component? named, TimelineThread thread) =>
        named != null ? named : PropertyName.StartsWith('.') ? thread : thread.Host;

    RefectedTypes DetectRefectedType(Component? named)
    {
        // The prefix makes "localScale" on a named Transform and "transform.localScale" without a
        // component the same key. Another component gives an empty key, so its own member of that
        // name is not mistaken for the transform's.
        var path = named switch
        {
            Transform => $"transform.{PropertyName}",
            ParticleEffect => $"particlesystem.{PropertyName}",
            _ => named == null ? PropertyName : "",
        };
        var namesShaderValue = PropertyReflectedType != PropertyReflectedTypes.NonDefined
            || PropertyName.Contains("._");
        return path.ToLowerInvariant() switch
        {
            "transform.localposition" => RefectedTypes.LocalPosition,
            "transform.localrotation" => RefectedTypes.LocalRotation,
            "transform.localeulerangles" => RefectedTypes.LocalEulerAngles,
            "transform.localscale" => RefectedTypes.LocalScale,
            "particlesystem.emissionrate" => RefectedTypes.ParticleSystem_EmissionRate,
            _ => named != null && namesShaderValue ? RefectedTypes.MaterialProperty : RefectedTypes.Reflected,
        };
    }

    Material? BindMaterial(object holder)
    {
        // "Material._Glow" gives the member "Material" and the shader value "_Glow". Without a dot
        // the index is -1, so the whole name is the shader value and the member is "Material".
        var dot = PropertyName.IndexOf('.');
        shaderProperty = PropertyName[(dot + 1)..];
        return MemberTable.Path(holder.GetType(), dot < 0 ? "Material" : PropertyName[..dot])?.Get(holder) as Material;
    }

    void WriteMaterial(Material material, float time)
    {
        var kind = PropertyReflectedType;
        // One curve means a float; any other number means a colour.
        if (kind == PropertyReflectedTypes.NonDefined)
            kind = Curves.Length == 1 ? PropertyReflectedTypes.MaterialFloat : PropertyReflectedTypes.MaterialColor;

        if (kind == PropertyReflectedTypes.MaterialColor)
        {
            material.Set(shaderProperty, (Colour)EvaluateCurveValue(time, material.GetColour(shaderProperty)));
        }
        else if (kind == PropertyReflectedTypes.MaterialVector)
        {
            material.Set(shaderProperty, EvaluateCurveValue(time, material.GetVector(shaderProperty)));
        }
        else if (kind == PropertyReflectedTypes.MaterialTexEnv)
        {
            var (scale, offset) = (material.GetScale(shaderProperty), material.GetOffset(shaderProperty));
            // The first two curves drive the scale and the last two the offset.
            var both = EvaluateCurveValue(time, new Vector4(scale, offset.X, offset.Y));
            material.SetScale(shaderProperty, new Vector2(both.X, both.Y));
            material.SetOffset(shaderProperty, new Vector2(both.Z, both.W));
        }
        else if (HasKeys(0))
        {
            material.Set(shaderProperty, EvaluateCurve(0, time));
        }
    }

    /// <returns>The holder; null if the path leads nowhere yet, or to a value that curves cannot describe.</returns>
    object? BindReflected(object holder, string path)
    {
        if (MemberTable.Path(holder.GetType(), path) is not { CanWrite: true } member
            || (path.Contains('.') && member.Get(holder) == null))
            return null;

        // A writer is made only for an exact type match, so at most one succeeds. A bool is true
        // above 0. A rectangle from 2 to 6 across and 1 to 4 up spreads to (2, 6, 1, 4), and
        // FromEdges takes it back as 2, 1, 6, 4.
        writeReflected = Writer<float>(v => new Vector4(v, 0, 0, 0), v => v.X)
            ?? Writer<bool>(v => new Vector4(v ? 1 : 0, 0, 0, 0), v => v.X > 0)
            ?? Writer<Vector2>(v => v.AsVector4(), v => v.AsVector2())
            ?? Writer<Vector3>(v => v.AsVector4(), v => v.AsVector3())
            ?? Writer<Vector4>(v => v, v => v)
            ?? Writer<Quaternion>(v => v.AsVector4(), v => v.AsQuaternion())
            ?? Writer<Colour>(v => v, v => v)
            ?? Writer<Rect>(v => new Vector4(v.X, v.XMax, v.Y, v.YMax), v => Rect.FromEdges(v.X, v.Z, v.Y, v.W));
        // The holder is returned, not an object further along the path, so Apply's check for a
        // lost target watches the holder alone.
        return writeReflected == null ? null : holder;

        Action<float>? Writer<T>(Func<T, Vector4> spread, Func<Vector4, T> gather) where T : struct, IEquatable<T>
        {
            if (member.Type != typeof(T) || member.Setter<T>() is not { } set)
                return null;

            var get = member.Getter<T>();
            return time =>
            {
                // A member that cannot be read starts from the type's default, so its components
                // without keys are written as 0.
                var before = get == null ? default : get(holder);
                var now = gather(EvaluateCurveValue(time, spread(before)));
                // An unchanged value is not set again, which spares the setter's work; without a
                // getter there is nothing to compare, so it is set each time.
                if (get == null || !now.Equals(before))
                    set(holder, now);
            };
        }
    }
}
