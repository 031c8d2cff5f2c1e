/*
 * Deserialize parses the text and hands each top-level "g" to ReadObject, which takes the header,
 * then the components, and calls itself for the children. Keys are handled as they come, so a
 * document must give an object's header before its content. Component ids, the deferred actions
 * and the root marker are static and belong to one read, so reads must not overlap or nest. The
 * deferred actions run once the whole tree stands, and the shared state is emptied however the
 * read ends.
 */
using System.Reflection;
using System.Text.Json;

namespace Dravon;

/// <summary>
/// Builds a tree of objects from a layout document: JSON whose keys repeat, and count in their order.
/// </summary>
/// <remarks>A document can name components only, and set only what any content may set.</remarks>
public static partial class UISerialization
{
    static readonly Dictionary<Component, int> ComponentIDs = [];
    /// <summary>
    /// Set only until the first top-level object is finished, which is how ReadObject tells that
    /// object from the later ones.
    /// </summary>
    static Transform? rootTransform;
    static bool reading;

    /// <summary>References to components that the document gives only later.</summary>
    public static List<Action> DeferredActions { get; } = [];

    /// <summary>The first top-level object comes out inactive. This is what the document wanted it to be.</summary>
    public static bool IsRootObjectActive { get; private set; }

    public static string GetLocalRootPath() => UIUtility.AuthoringFolder("Data/UI/Layouts");

    public static string GetDeployRootPath(bool serverPath) =>
        serverPath ? "UI/Layouts" : UIUtility.AuthoringFolder("Server/code/Data/UI/Layouts");

    /// <returns>The last top-level object, as far as it was built before an error, which is logged.</returns>
    public static SceneObject? Deserialize(TextReader? reader, Transform? parent)
    {
        if (reader == null || parent == null)
            return null;

        SceneObject? result = null;
        (rootTransform, IsRootObjectActive, reading) = (parent, true, true);
        try
        {
            // A child lies one JSON level deeper than its parent, and the parser's default limit
            // of 64 would cap the depth of the tree. Nesting beyond 256 throws a JsonException,
            // which is caught below.
            using var document = JsonDocument.Parse(reader.ReadToEnd(), new() { MaxDepth = 256 });
            foreach (var entry in Entries(document.RootElement))
            {
                if (entry is { Name: "g", Value.ValueKind: JsonValueKind.Object })
                    ReadObject(entry.Value, parent, ref result);
            }

            // An action must not add another: changing the list during this loop throws an
            // InvalidOperationException, which ends the loop and is logged as a read error.
            foreach (var action in DeferredActions)
                action();
        }
        catch (Exception e) when (e is JsonException or ArgumentException or InvalidOperationException)
        {
            // What was built stays below the parent, while deferred actions that have not run are
            // dropped. Exceptions of other kinds reach the caller, after the same clean-up.
            Log.Error($"The layout below {parent.Host} cannot be read: {e.Message}");
        }
        finally
        {
            (rootTransform, reading) = (null, false);
            ComponentIDs.Clear();
            DeferredActions.Clear();
            ResourcesCache.Clear();
        }

        return result;
    }

    /// <returns>A new id for a component that has none; 0 outside a read.</returns>
    public static int GetComponentID(Component? component)
    {
        if (component == null || !reading)
            return 0;

        // The count gives the next number, so with two components registered a third gets 3. One
        // that already has id 7 keeps it, because adding it again does nothing, and 7 is returned.
        SetComponentID(component, ComponentIDs.Count + 1);
        return ComponentIDs[component];
    }

    /// <summary>A component keeps the first id it is given.</summary>
    public static void SetComponentID(Component component, int id) => ComponentIDs.TryAdd(component, id);

    /// <summary>
    /// An unknown id yields the default pair, whose key is null. The search is linear, as the table
    /// is keyed by component.
    /// </summary>
    public static Component? GetComponentFromID(int id) => ComponentIDs.FirstOrDefault(pair => pair.Value == id).Key;

    /// <summary>
    /// The name comes from the document, so this is the gate on what can be created: Transform, or
    /// a concrete subclass of Component. Any other name gives null.
    /// </summary>
    public static Type? TypeFromTypeName(string name) =>
        name == nameof(Transform) ? typeof(Transform)
        : TypeTable.Find(name) is { IsAbstract: false } type && type.IsSubclassOf(typeof(Component)) ? type
        : null;

    /// <summary>
    /// Gives a name only if reading it back leads to the same type, so a type whose short name
    /// resolves to another one gets null.
    /// </summary>
    public static string? TypeNameFromType(Type type) => TypeFromTypeName(type.Name) == type ? type.Name : null;

    /// <param name="made">Set as soon as the object exists, so that it survives an error further on.</param>
    static void ReadObject(JsonElement json, Transform parent, ref SceneObject? made)
    {
        SceneObject? host = null;
        var active = true;
        foreach (var entry in Entries(json))
        {
            if (entry.Name == "p")
            {
                // Passed out at once, before any component is read, so that Deserialize can return
                // a half-built object.
                made = host = ReadHeader(entry.Value, parent);
                // Only a literal false counts as inactive. The wish is kept until the end, as the
                // object stays off while it is being filled.
                active = Part(entry.Value, "a").ValueKind != JsonValueKind.False;
            }
            else if (entry.Name is "c" or "g" && host == null)
            {
                throw new JsonException("components or children stand before an object's header");
            }
            else if (entry.Name == "c")
            {
                ReadComponents(entry.Value, host!);
            }
            else if (entry.Name == "g")
            {
                // A variable of its own, so that a child does not replace this object in the
                // caller's result.
                SceneObject? child = null;
                ReadObject(entry.Value, host!.Transform, ref child);
            }
        }

        // The first top-level object stays off and only its wish is recorded; clearing the marker
        // lets later ones be switched on directly. An error further up skips this step, so the
        // object being read and its ancestors stay inactive.
        if (parent == rootTransform)
            (IsRootObjectActive, rootTransform) = (active, null);
        else
            host.Alive?.Active = active;
    }

    static SceneObject ReadHeader(JsonElement json, Transform parent)
    {
        // A layer number below zero is raised to 0.
        var host = new SceneObject(Text(Part(json, "n")))
        {
            Active = false,
            Layer = Math.Max(0, LayerTable.Number(Text(Part(json, "l")))),
        };
        host.Transform.SetParent(parent, keepWorld: false);
        return host;
    }

    static void ReadComponents(JsonElement json, SceneObject host)
    {
        // The keys work as a sequence: "t" chooses a component, and the "i" and "p" after it apply
        // to that one. Before the first "t" they are passed over.
        Component? current = null;
        foreach (var entry in Entries(json))
        {
            // A component of that type already on the object is reused, so naming a type twice
            // fills the same one twice.
            if (entry.Name == "t" && TypeFromTypeName(Text(entry.Value)) is { } type)
                current = type == typeof(Transform) ? host.Transform : host.Get(type).Alive ?? host.Add(type);
            else if (entry.Name == "i" && current != null && Integer(entry.Value) is { } id)
                SetComponentID(current, id);
            else if (entry.Name == "p" && current != null)
                ReadValues(entry.Value, current);
        }
    }

    static void ReadValues(JsonElement json, Component component)
    {
        switch (component)
        {
            case Transform transform:
                ReadTransform(json, transform);
                break;
            case Camera camera:
                ReadCamera(json, camera);
                break;
            case Light light:
                ReadLight(json, light);
                break;
            default:
                foreach (var entry in Entries(json))
                    ReadField(entry.Name, entry.Value, component);
                break;
        }
    }

    static void ReadField(string key, JsonElement json, Component component)
    {
        const BindingFlags AnyCase = BindingFlags.Instance | BindingFlags.Public | BindingFlags.IgnoreCase;
        // GetMember takes a trailing asterisk as a wildcard, so a key such as "Wid*" could
        // otherwise pick a member it does not name.
        if (key == "" || !key.All(char.IsLetterOrDigit))
            return;

        // Finds the declared spelling, so "width" becomes "Width". A key without a public member
        // goes on unchanged, and MemberTable decides whether it may be set.
        var name = component.GetType().GetMember(key, AnyCase).FirstOrDefault()?.Name ?? key;
        if (MemberTable.Find(component.GetType(), name, MemberUse.Authored) is { } field)
            ReadValue(json, field.Type, value => field.Set(component, value));
    }

    static void ReadTransform(JsonElement json, Transform transform)
    {
        foreach (var entry in Entries(json))
        {
            // Read as four numbers, of which the fourth is dropped. A key that is absent leaves
            // its part of the transform alone.
            var vector = ReadVector(entry.Value, Vector4.Zero).AsVector3();
            if (entry.Name == "p")
                transform.LocalPosition = vector;
            else if (entry.Name == "r")
                transform.LocalEulerAngles = vector;
            else if (entry.Name == "s")
                transform.LocalScale = vector;
        }
    }

    static void ReadCamera(JsonElement json, Camera camera)
    {
        camera.Clear = Integer(Part(json, "cf")) is { } flags ? ToClearing(flags) : camera.Clear;
        camera.Background = Has(json, "bg") ? ReadColour(Part(json, "bg")) : camera.Background;
        camera.CullingMask = Integer(Part(json, "cm")) ?? camera.CullingMask;
        // If the key is there, anything but a literal true means perspective, even 1 or "true".
        camera.Orthographic = Has(json, "pj") ? Part(json, "pj").ValueKind == JsonValueKind.True : camera.Orthographic;
        camera.OrthographicSize = Number(json, "os", camera.OrthographicSize);
        camera.FieldOfView = Number(json, "fv", camera.FieldOfView);
        camera.Near = Number(json, "nc", camera.Near);
        camera.Far = Number(json, "fc", camera.Far);
        // Unlike the other settings, the viewport is replaced as a whole: a missing width or
        // height becomes 1, not what the camera had.
        camera.Viewport = new(Number(json, "rx"), Number(json, "ry"), Number(json, "rw", 1), Number(json, "rh", 1));
        camera.Depth = Number(json, "d", camera.Depth);
    }

    /// <summary>
    /// Our lights are all directional, so the keys for range, cone and shadow quality are passed over.
    /// </summary>
    static void ReadLight(JsonElement json, Light light)
    {
        light.Colour = Has(json, "c") ? ReadColour(Part(json, "c")) : light.Colour;
        light.Intensity = Number(json, "i", light.Intensity);
        // Any kind but 0 turns shadows on, so 1 and 2 come to the same; without a number the light
        // keeps its setting.
        light.Shadows = Integer(Part(json, "st")) is { } kind ? kind != 0 : light.Shadows;
        light.Mask = Integer(Part(json, "cm")) ?? light.Mask;
    }
}
