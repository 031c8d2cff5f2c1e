/*
 * Turns JSON into typed values for the properties of an interface tree. ReadValue picks the way by
 * the wanted type: first the table of readers, then enums, component references and lists, whose
 * items come back through ReadValue. Results are handed to a callback instead of being returned,
 * because a reference may name a component that does not exist yet and then waits in
 * DeferredActions. The small helpers at the end turn missing or unfit JSON into null or a default,
 * so the readers need no checks of their own.
 */
using System.Collections;
using System.Text.Json;

namespace Dravon;

// A number with a fraction or an exponent is a float, one without is an integer. The wrong kind counts as missing.
public static partial class UISerialization
{
    /// <summary>
    /// Looked up by the exact type, so a derived type does not find its base's reader. A reader
    /// always yields something to store: unfit JSON gives zero, a default or null, and overwrites
    /// what the property had.
    /// </summary>
    static readonly Dictionary<Type, Func<JsonElement, object?>> Readers = new()
    {
        [typeof(bool)] = json => json.ValueKind == JsonValueKind.True,
        [typeof(short)] = json => (short)(Integer(json) ?? 0),
        [typeof(int)] = json => Integer(json) ?? 0,
        [typeof(long)] = json => json.ValueKind == JsonValueKind.Number && json.TryGetInt64(out var whole) ? whole : 0L,
        [typeof(float)] = json => Float(json) ?? 0,
        [typeof(string)] = Text,
        [typeof(Vector2)] = json => ReadVector(json, Vector4.Zero).AsVector2(),
        [typeof(Vector3)] = json => ReadVector(json, Vector4.Zero).AsVector3(),
        [typeof(Vector4)] = json => ReadVector(json, Vector4.Zero),
        [typeof(Quaternion)] = json => ReadVector(json, Vector4.UnitW).AsQuaternion(),
        [typeof(Colour)] = json => ReadColour(json),
        [typeof(Size)] = json => new Size(Number(json, "w"), Number(json, "h")),
        [typeof(Rect)] = json =>
            Rect.FromEdges(Number(json, "l"), Number(json, "t"), Number(json, "r"), Number(json, "b")),
        [typeof(Thickness)] = json => new Thickness(Side(json, "l"), Side(json, "r"), Side(json, "t"), Side(json, "b")),
        [typeof(Material)] = json => FindLoaded<Material>(material => material.Name == Text(json)),
        [typeof(Shader)] = json => Shader.Named(Text(json)),
        [typeof(UIAtlas)] = json => FindLoaded<UIAtlas>(atlas => atlas.Name == Text(json)),
        [typeof(UIAtlasSprite)] = json => FindLoaded<UIAtlasSprite>(sprite => sprite.SpriteName == Text(json)),
        [typeof(UIFontStyle)] = json => FindLoaded<UIFontStyle>(style => style.Name == Text(json)),
        [typeof(UIGridRow)] = json => new UIGridRow
        {
            Height = ReadLength(json),
            MinHeight = Number(json, "min"),
            MaxHeight = Number(json, "max", float.PositiveInfinity),
        },
        [typeof(UIGridColumn)] = json => new UIGridColumn
        {
            Width = ReadLength(json),
            MinWidth = Number(json, "min"),
            MaxWidth = Number(json, "max", float.PositiveInfinity),
        },
        [typeof(UITransform)] = ReadRenderTransform,
        [typeof(KeyCurve)] = ReadCurve,
        [typeof(UIBinding.Binding)] = ReadBinding,
    };

    /// <summary>
    /// One array for each type, taken at the first search for it. Objects loaded afterwards are not
    /// found while that entry stands.
    /// </summary>
    static readonly Dictionary<Type, Array> ResourcesCache = [];

    /// <param name="store">Called now, after the whole document, or never for a value that cannot be read.</param>
    static void ReadValue(JsonElement json, Type type, Action<object?> store)
    {
        // The order matters: the table wins over the general cases. Enum names must match a member
        // exactly, including case; an unknown name stores nothing, so the property keeps its
        // value.
        if (Readers.TryGetValue(type, out var read))
            store(read(json));
        else if (type == typeof(Clearing) && Integer(json) is { } flags)
            store(ToClearing(flags));
        else if (type.IsEnum && Enum.IsDefined(type, Text(json)))
            store(Enum.Parse(type, Text(json)));
        else if (type.IsAssignableTo(typeof(Component)))
            ReadReference(json, type, store);
        else if (json.ValueKind == JsonValueKind.Array && type.IsAssignableTo(typeof(IList)))
            store(ReadList(json, type));
    }

    static IList ReadList(JsonElement json, Type type)
    {
        // A type that is no array must have its item type as first generic argument.
        var itemType = type.GetElementType() ?? type.GenericTypeArguments[0];
        var items = Array.CreateInstance(itemType, json.GetArrayLength());
        // A list is built from the array of defaults so that it has its full length at once and
        // can be filled by index.
        var list = type.IsArray ? items : (IList)Activator.CreateInstance(type, [items])!;
        // Writing by index keeps each item in its place even if a reference is stored after this
        // method has returned. An item that cannot be read stays at its default.
        foreach (var (index, item) in json.EnumerateArray().Index())
            ReadValue(item, itemType, value => list[index] = value);

        return list;
    }

    static void ReadReference(JsonElement json, Type type, Action<object?> store)
    {
        // Without a whole number as ID the store is never called.
        if (Integer(json) is not { } id)
            return;

        // An unknown ID may belong to a component further on in the document, so the search is put
        // off.
        if (GetComponentFromID(id) == null)
            DeferredActions.Add(Resolve);
        else
            Resolve();

        // Searches anew, as the component may have come into being since. If it is still missing
        // or of the wrong type, null is stored.
        void Resolve()
        {
            var component = GetComponentFromID(id);
            store(type.IsInstanceOfType(component) ? component : null);
        }
    }

    static UIBinding.Binding ReadBinding(JsonElement json)
    {
        var binding = new UIBinding.Binding { Id = Text(Part(json, "id")) };
        // The element may still be unset when the binding is returned, if the document names it
        // before it exists.
        ReadReference(Part(json, "element"), typeof(UIElement), element => binding.Element = (UIElement?)element);
        return binding;
    }

    /// <summary>
    /// An empty object gives a transform that changes nothing: scale 1, no turn or offset, and the
    /// pivot in the middle.
    /// </summary>
    static UITransform ReadRenderTransform(JsonElement json) => new()
    {
        Angle = Number(json, "a"),
        Rotation = new(Number(json, "rx"), Number(json, "ry"), Number(json, "rz")),
        Pivot = new(Number(json, "px", 0.5f), Number(json, "py", 0.5f)),
        Scale = new(Number(json, "sx", 1), Number(json, "sy", 1)),
        Offset = new(Number(json, "ox"), Number(json, "oy")),
        Skew = new(Number(json, "kx"), Number(json, "ky")),
    };

    static KeyCurve ReadCurve(JsonElement json)
    {
        var curve = new KeyCurve
        {
            Before = Member(json, "preWrapMode", CurveWrap.Clamp),
            After = Member(json, "postWrapMode", CurveWrap.Clamp),
        };
        // Without keyframes the curve still has its wrap modes, but no keys.
        if (Part(json, "keyframes") is not { ValueKind: JsonValueKind.Array } keys)
            return curve;

        foreach (var key in keys.EnumerateArray())
            curve.Keys.Add(new(Number(key, "t"), Number(key, "v"), Number(key, "it"), Number(key, "ot")));

        return curve;
    }

    /// <summary>
    /// An empty object means one star.
    /// </summary>
    static UIGridLength ReadLength(JsonElement json) =>
        new(Number(json, "v", 1), Member(json, "unit", UIGridUnitType.Star));

    /// <summary>
    /// A missing alpha means opaque, while missing colours count as 0.
    /// </summary>
    static Colour ReadColour(JsonElement json) =>
        new(Number(json, "r"), Number(json, "g"), Number(json, "b"), Number(json, "a", 1));

    /// <summary>
    /// Parts that are missing come from start. Quaternions pass (0, 0, 0, 1), so that an empty
    /// object means no turn.
    /// </summary>
    static Vector4 ReadVector(JsonElement json, Vector4 start) => new(
        Number(json, "x", start.X), Number(json, "y", start.Y), Number(json, "z", start.Z), Number(json, "w", start.W));

    /// <summary>Documents count 1 sky, 2 colour, 3 depth only, 4 nothing.</summary>
    static Clearing ToClearing(int flags) =>
        flags == 4 ? Clearing.Nothing : flags == 3 ? Clearing.Depth : Clearing.Colour;

    static T? FindLoaded<T>(Predicate<T> match)
        where T : class
    {
        if (!ResourcesCache.TryGetValue(typeof(T), out var loaded))
            ResourcesCache[typeof(T)] = loaded = EngineObject.InMemory<T>();

        return Array.Find((T[])loaded, match);
    }

    static IEnumerable<JsonProperty> Entries(JsonElement json) =>
        json.ValueKind == JsonValueKind.Object ? json.EnumerateObject() : [];

    /// <summary>
    /// The check of the kind is needed because TryGetProperty throws on anything but an object. The
    /// default element is of kind Undefined, which the helpers below treat as missing.
    /// </summary>
    static JsonElement Part(JsonElement json, string key) =>
        json.ValueKind == JsonValueKind.Object && json.TryGetProperty(key, out var part) ? part : default;

    /// <summary>
    /// True for an explicit null too: only an absent key is Undefined.
    /// </summary>
    static bool Has(JsonElement json, string key) => Part(json, key).ValueKind != JsonValueKind.Undefined;

    static string Text(JsonElement json) => json.ValueKind == JsonValueKind.String ? json.GetString()! : "";

    /// <summary>
    /// Null for 5.0 as well as for numbers beyond the range of int, such as 3000000000.
    /// </summary>
    static int? Integer(JsonElement json) =>
        json.ValueKind == JsonValueKind.Number && json.TryGetInt32(out var whole) ? whole : null;

    /// <summary>
    /// Whole numbers are refused: 2.0 gives 2, but 2 gives null, and Number then falls back to its
    /// default. A whole number too large for a long does pass as a float.
    /// </summary>
    static float? Float(JsonElement json) =>
        json.ValueKind == JsonValueKind.Number && !json.TryGetInt64(out _) ? json.GetSingle() : null;

    static float Number(JsonElement json, string key, float otherwise = 0) => Float(Part(json, key)) ?? otherwise;

    static int Side(JsonElement json, string key) => Integer(Part(json, key)) ?? 0;

    /// <summary>
    /// Looser than the enum test in ReadValue: TryParse also takes digits in a string, even for a
    /// number that no member has.
    /// </summary>
    static T Member<T>(JsonElement json, string key, T otherwise)
        where T : struct, Enum => Enum.TryParse<T>(Text(Part(json, key)), out var member) ? member : otherwise;
}
