/*
 * Converts the text and elements of a content file into typed values and sets them on objects.
 * Fill calls Set for each attribute and child; Set finds the member and gets its value from Read,
 * which passes text to Parse or builds lists, maps and records, the last by calling Fill again.
 * Parsing methods throw, and Set turns that into a report. Scope must be set beforehand if
 * references are to be found in the tree; otherwise only packaged content is searched.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Xml.Linq;

namespace Dravon.Engine;

/// <summary>Turns the attributes and elements of a content file into the values of members.</summary>
public sealed class ValueReader(ContentFile file)
{
    /// <summary>
    /// Holds null for a type without a public static Parse(string), so that the lookup is not
    /// repeated.
    /// </summary>
    static readonly Dictionary<Type, MethodInfo?> Parsers = [];

    /// <summary>The object whose members are being read: references are looked for around it.</summary>
    internal SceneObject? Scope { get; set; }

    /// <summary>Sets a member for each attribute and child element. What is wrong is reported and left out.</summary>
    /// <param name="except">Attributes that the caller has read itself.</param>
    public void Fill(object target, XElement element, params ReadOnlySpan<string> except)
    {
        foreach (var attribute in element.Attributes())
        {
            if (!except.Contains(attribute.Name.LocalName))
                Set(target, attribute.Name.LocalName, attribute);
        }

        foreach (var child in element.Elements())
            Set(target, child.Name.LocalName, child);
    }

    /// <summary>Sets one member, or what a path of members leads to, from an attribute or an element.</summary>
    public void Set(object target, string path, XObject written)
    {
        var type = target.GetType();
        var member = MemberTable.AuthoredNamed(type, path);
        var accessor = member == null ? MemberTable.Path(type, path, MemberUse.Authored) : null;
        if (member == null && accessor == null)
        {
            file.Error(written, $"{type.Name} has no member \"{path}\"");
            return;
        }

        try
        {
            if (member == null)
            {
                accessor!.Set(target, Read(accessor.Type, written, null));
                return;
            }

            // Only a member with storage is read first, so that an element can change parts of the
            // record it holds. For other members the record starts new.
            var present = written is XElement && member.Storage != null ? member.Get(target) : null;
            var value = Read(member.Type, written, present);
            member.Set(target, value);
            if (member.Storage == null && target is Component component)
                (component.AuthoredSetters ??= []).Add((member, value));
        }
        catch (Exception e)
        {
            // Any failure, the setter's own included, ends here, so that the members after it are
            // still read.
            file.Error(written, $"{type.Name}.{path}: {e.Message}");
            if (member != null && StandIn.For(member.Type) is { } standIn)
                member.Set(target, standIn);
        }
    }

    /// <summary>Reads a text as content writes it.</summary>
    /// <exception cref="FormatException">It is no such value, or names something that does not exist.</exception>
    public object? Parse(Type type, string text)
    {
        // Comes before the trim, so a string keeps its outer spaces, and empty text stays an empty
        // string instead of null.
        if (type == typeof(string) || type == typeof(object))
            return text;

        text = text.Trim();
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return text.Length == 0 ? null : Parse(inner, text);

        if (type.IsEnum)
            return ParseEnum(type, text);

        if (type.IsPrimitive)
            return ParsePrimitive(type, text);

        if (MemberTable.ItemType(type) is { } item)
        {
            // Items that hold commas themselves are parted by semicolons.
            var words = text.Split(text.Contains(';') ? ';' : ',', StringSplitOptions.TrimEntries);
            // A closing semicolon ends the last item and adds none: "1,2;" splits into "1,2" and
            // "", which leaves one vector. Empty text splits into one empty word and gives 0
            // items. A closing comma does add an empty item, which is then parsed like the others.
            var count = text.Length == 0 || text.EndsWith(';') ? words.Length - 1 : words.Length;
            return MakeList(type, words.Take(count).Select(word => Parse(item, word)));
        }

        // Comes after the lists, so empty text means an empty list there but null for other
        // classes.
        if (!type.IsValueType && text.Length == 0)
            return null;

        return ParseVector(type, text) ?? ParseNamed(type, text);
    }

    internal DataAsset? ReadDataAsset()
    {
        var root = file.Xml();
        if (TypeTable.Find(root.Name.LocalName) is not { IsAbstract: false } type
            || !type.IsSubclassOf(typeof(DataAsset)))
        {
            file.Error(root, $"\"{root.Name}\" is no kind of asset");
            return null;
        }

        var asset = (DataAsset)Activator.CreateInstance(type, nonPublic: true)!;
        asset.Name = (string?)root.Attribute("name") ?? file.Name;
        Fill(asset, root, "name");
        asset.OnLoaded();
        return asset;
    }

    static object ParsePrimitive(Type type, string text)
    {
        try
        {
            // "0x1F" gives 31, but only for int. Other numbers are read regardless of the system's
            // language.
            return type == typeof(int) && text.StartsWith("0x", StringComparison.Ordinal)
                ? Convert.ToInt32(text, 16)
                : Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        }
        catch (Exception e) when (e is FormatException or OverflowException)
        {
            // Overflow, such as "300" for a byte, becomes a FormatException too, since Parse
            // promises that type and TreeReader.SetOnObject catches only that.
            throw new FormatException($"\"{text}\" is no {type.Name}");
        }
    }

    /// <summary>
    /// Enum.TryParse wants commas between names, so "A|B" becomes "A,B". It also accepts bare
    /// numbers, hence the second test: an undeclared value passes only for flags, where 1 and 2 may
    /// give 3.
    /// </summary>
    static object ParseEnum(Type type, string text) =>
        Enum.TryParse(type, text.Replace('|', ','), ignoreCase: true, out var value)
        && (Enum.IsDefined(type, value) || type.IsDefined(typeof(FlagsAttribute)))
            ? value
            : throw new FormatException($"\"{text}\" is none of {string.Join(", ", Enum.GetNames(type))}");

    /// <returns>Null if the type is no vector.</returns>
    static object? ParseVector(Type type, string text)
    {
        // A rotation is written as three Euler angles, so a single "90" becomes (90, 90, 90).
        if (type == typeof(Quaternion))
            return Quaternion.Euler(new Vector3(Numbers(3)));
        if (type == typeof(Vector2))
            return new Vector2(Numbers(2));
        if (type == typeof(Vector3))
            return new Vector3(Numbers(3));
        return type == typeof(Vector4) ? new Vector4(Numbers(4)) : null;

        // One number stands for all parts.
        float[] Numbers(int count) =>
            NumberList.Parse(text) is [var all] ? [all, all, all, all] : NumberList.Parse(text, count);
    }

    static object MakeList(Type type, IEnumerable<object?> items)
    {
        var all = items.ToList();
        var list = type.IsArray
            ? Array.CreateInstance(type.GetElementType()!, all.Count)
            : (IList)Activator.CreateInstance(type)!;
        for (var i = 0; i < all.Count; i++)
        {
            if (type.IsArray)
                list[i] = all[i];
            else
                list.Add(all[i]);
        }

        return list;
    }

    object ParseNamed(Type type, string text)
    {
        if (type == typeof(Type))
            return TypeTable.Find(text) ?? throw new FormatException($"there is no component \"{text}\"");

        const BindingFlags PublicStatic = BindingFlags.Public | BindingFlags.Static;
        if (!Parsers.TryGetValue(type, out var parser))
            Parsers[type] = parser = type.GetMethod("Parse", PublicStatic, [typeof(string)]);
        // Without the wrapping, a FormatException from the type's own Parse arrives as itself, and
        // callers that catch it still do.
        if (parser != null)
            return parser.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [text], null)!;

        if (!type.IsInterface && !typeof(EngineObject).IsAssignableFrom(type))
            throw new FormatException($"a {type.Name} is written as an element, not as text");

        return FindInTree(type, text).Alive ?? Packaged.Load(type, text).Alive ?? Packaged.Find(type, text).Alive
            ?? throw new FormatException($"there is no {type.Name} \"{text}\"");
    }

    /// <summary>
    /// The nearest object of this name or path wins: below the scope first, then below each of its ancestors.
    /// </summary>
    EngineObject? FindInTree(Type type, string path)
    {
        if (type != typeof(SceneObject) && !type.IsInterface && !typeof(Component).IsAssignableFrom(type))
            return null;

        Transform? searched = null;
        // Climbs from the scope and skips the branch just searched. With Door and Key below House,
        // "Key" is first sought in Door; at House, Door is skipped and Key is found. A path of "."
        // tests only the objects on the way up, so it gives the nearest component at or above the
        // scope.
        for (var around = Scope.Alive?.Transform; around != null; searched = around, around = around.Parent)
        {
            var found = path == "." ? Take(around.Host) : Below(around);
            if (found != null)
                return found;
        }

        return null;

        // An object of the right name without the wanted component is no match, so the search goes
        // on.
        EngineObject? Take(SceneObject? candidate) =>
            candidate == null || type == typeof(SceneObject) ? candidate : candidate.Get(type);

        EngineObject? Below(Transform at)
        {
            var found = Take(at.Host.Matching(path));
            for (var i = 0; found == null && i < at.ChildCount; i++)
                found = at.Child(i) == searched ? null : Below(at.Child(i));
            return found;
        }
    }

    /// <param name="present">A record that the member holds already: the element changes only what it names.</param>
    object? Read(Type type, XObject written, object? present)
    {
        if (written is not XElement element)
            return Parse(type, ((XAttribute)written).Value);

        if (MemberTable.ItemType(type) is { } item && (element.HasElements || element.IsEmpty)
            && !element.HasAttributes)
            return MakeList(type, element.Elements().Select(child => Read(item, child, null)));

        if (typeof(IDictionary).IsAssignableFrom(type))
            return ReadMap(type, element);

        type = Nullable.GetUnderlyingType(type) ?? type;
        var text = (string?)element.Attribute("value");
        // A Speed element with value="3" stands for 3 itself, unless the type has a member called
        // value, which the attribute then sets.
        var hasOwnValue = !type.IsPrimitive && MemberTable.AuthoredNamed(type, "value") != null;
        if (text != null && !hasOwnValue)
            return Parse(type, text);

        // An element with separate start and end tags but nothing between is empty text, which
        // gives null for a plain class. A self-closed one goes on to make a new record, except for
        // a string.
        if (!element.HasElements && !element.HasAttributes && (!element.IsEmpty || type == typeof(string)))
            return Parse(type, element.Value);

        // In a list of a base class, the element's name picks the class.
        var named = type.IsSealed ? null : type.Assembly.GetType($"{type.Namespace}.{element.Name.LocalName}");
        // The name is sought in the declared type's own namespace. In a list of an open class
        // Shape, a Circle element makes a Circle if that derives from Shape; a name that fits no
        // subclass makes a Shape.
        var made = named != null && type.IsAssignableFrom(named) ? named : type;
        if (made.IsAbstract || made == typeof(SceneObject) || typeof(Component).IsAssignableFrom(made))
            throw new FormatException($"<{element.Name}> cannot make a {type.Name}");

        // The present record is kept only if it fits the chosen class. An engine object is not
        // changed in place but replaced by a new one.
        var record = made.IsInstanceOfType(present) && present is not EngineObject
            ? present
            : Activator.CreateInstance(made, true)!;
        Fill(record, element);
        return record;
    }

    IDictionary ReadMap(Type type, XElement element)
    {
        var map = (IDictionary)Activator.CreateInstance(type)!;
        foreach (var entry in element.Elements())
        {
            var key = entry.Attribute("key") ?? throw new FormatException("an entry has no key");
            // Left in, the key would count as an attribute of the value, and an entry with key="a"
            // and the text 3 would no longer be read as 3. The removal alters the loaded XML.
            key.Remove();
            map[Parse(type.GenericTypeArguments[0], key.Value)!] = Read(type.GenericTypeArguments[1], entry, null);
        }

        return map;
    }
}
