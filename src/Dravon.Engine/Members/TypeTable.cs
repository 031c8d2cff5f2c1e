using System.Reflection;

namespace Dravon.Engine;

/// <summary>The component and data-asset classes that content may name, by their bare names.</summary>
public static class TypeTable
{
    static readonly HashSet<Assembly> Known = [];
    static readonly Dictionary<string, Type> ByName = [];

    static TypeTable() => Add(typeof(TypeTable).Assembly);

    /// <exception cref="InvalidOperationException">Two classes have one name.</exception>
    public static void Add(Assembly assembly)
    {
        if (!Known.Add(assembly))
            return;

        foreach (var type in assembly.GetTypes())
        {
            if (type.IsGenericTypeDefinition
                || !(type.IsSubclassOf(typeof(Component)) || type.IsSubclassOf(typeof(DataAsset))))
                continue;

            // Nested classes are named only within their own class, so two of them may share a name.
            if (type.IsNested)
                ByName.TryAdd(type.Name, type);
            else if (ByName.TryGetValue(type.Name, out var other) && !other.IsNested)
                throw new InvalidOperationException($"Content could not tell {type} from {other}.");
            else
                ByName[type.Name] = type;
        }
    }

    public static Type? Find(string name) => ByName.GetValueOrDefault(name);
}
