using System.Collections;
using System.Reflection;

namespace Dravon.Tests;

/// <summary>Notes the assets that were destroyed while something on the stage still refers to them.</summary>
/// <remarks>The engine draws and copies nothing for them and says nothing, so no log would tell.</remarks>
sealed class LossWatch : Script
{
    const int StepsBetweenLooks = 120, DeepestField = 3;

    readonly Dictionary<Type, FieldInfo[]> fields = [];
    readonly HashSet<object> seen = new(ReferenceEqualityComparer.Instance);

    public SortedSet<string> Losses { get; } = new(StringComparer.Ordinal);

    public static LossWatch Begin()
    {
        var watch = new SceneObject(nameof(LossWatch)).Add<LossWatch>();
        watch.Host.KeepForever();
        watch.Run(watch.Watch());
        return watch;
    }

    Steps Watch()
    {
        for (var step = 1; ; step++)
        {
            yield return Wait.Frame;
            if (step % StepsBetweenLooks != 0)
                continue;

            foreach (var holder in SceneObject.All<Component>(inactive: false))
            {
                if (holder is not (Engine.Transform or LossWatch))
                    LookInto(holder, holder, DeepestField);
            }

            seen.Clear();
        }
    }

    void LookInto(object value, Component holder, int depth)
    {
        var members = value is IList list ? list.Cast<object?>()
            : FieldsOf(value.GetType()).Select(field => field.GetValue(value));
        foreach (var member in members)
        {
            if (member is EngineObject asset and not (Component or SceneObject { IsTemplate: false }) && asset == null)
                Losses.Add($"{asset} of {holder}");
            else if (depth > 0 && LeadsOn(member) && seen.Add(member!))
                LookInto(member!, holder, depth - 1);
        }
    }

    /// <summary>Lists of assets, and the way to a material's textures.</summary>
    static bool LeadsOn(object? member) => member is Material or IEnumerable<EngineObject>
        || member?.GetType().FullName?.Contains("MaterialValue") == true;

    FieldInfo[] FieldsOf(Type type)
    {
        const BindingFlags Own =
            BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        if (!fields.TryGetValue(type, out var found))
        {
            fields[type] = found =
            [
                .. type.GetFields(Own).Where(field => !field.FieldType.IsValueType),
                .. type.BaseType is { } parent ? FieldsOf(parent) : [],
            ];
        }

        return found;
    }
}
