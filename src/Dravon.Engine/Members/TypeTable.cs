using System.Reflection;

namespace Dravon.Engine;

/// <summary>The component and data-asset classes that content may name, by their bare names.</summary>
public static class TypeTable
{
    static readonly HashSet<(Assembly Assembly, string Name)> Namespaces = [];
    static readonly Dictionary<string, Type?> ByName = [];

    static TypeTable() => Add(typeof(TypeTable).Assembly, "Dravon.Engine");

    /// <summary>Each class is loaded when content first names it: loading them all would hold up the start.</summary>
    public static void Add(Assembly assembly, string inNamespace)
    {
        if (!Namespaces.Add((assembly, inNamespace)))
            return;

        foreach (var (name, type) in ByName)
        {
            if (type == null)
                ByName.Remove(name);
        }
    }

    /// <summary>Loads all its classes now. Nested ones count too, where no other has their name.</summary>
    public static void Add(Assembly assembly)
    {
        foreach (var type in assembly.GetTypes().Where(MayBeNamed).OrderBy(type => type.IsNested))
        {
            if (!type.IsNested)
                Add(assembly, type.Namespace!);
            else if (Search(type.Name) == null)
                ByName[type.Name] = ByName.GetValueOrDefault(type.Name) ?? type;
        }
    }

    /// <exception cref="InvalidOperationException">Two classes have this name.</exception>
    public static Type? Find(string name) =>
        ByName.TryGetValue(name, out var type) ? type : ByName[name] = Search(name);

    static bool MayBeNamed(Type type) =>
        !type.IsGenericTypeDefinition && (type.IsSubclassOf(typeof(Component)) || type.IsSubclassOf(typeof(DataAsset)));

    static Type? Search(string name)
    {
        // The runtime would read other signs as parts of a longer name.
        if (!name.All(letter => char.IsAsciiLetterOrDigit(letter) || letter == '_'))
            return null;

        Type? found = null;
        foreach (var space in Namespaces)
        {
            if (space.Assembly.GetType($"{space.Name}.{name}") is not { } type || !MayBeNamed(type))
                continue;

            found = found == null
                ? type
                : throw new InvalidOperationException($"Content could not tell {type} from {found}.");
        }

        return found;
    }
}
