/*
 * Turns the XML of a content file into a tree of objects in two passes. Build, or Use for a copied
 * template, makes an object, and Describe hands on its attributes and child elements, calling
 * Build again for child objects. What belongs to the object itself or its transform is set at
 * once, while values for other components wait in a list. SetMembers then sets these through the
 * shared ValueReader and calls OnRead last. The lists are never emptied, so one instance serves
 * one read.
 */
using System.Xml.Linq;

namespace Dravon.Engine;

/// <summary>
/// Builds the objects of a scene or template. Members are set only when the whole tree stands, so that a reference
/// may point forwards. What is wrong is reported with its line and left out.
/// </summary>
sealed class TreeReader(ContentFile file)
{
    readonly ValueReader values = new(file);
    /// <summary>
    /// Values wait in the order they were met, so of two for one member the later is set last.
    /// Scope is the object around which a reference is looked for.
    /// </summary>
    readonly List<(SceneObject Scope, object Target, string Member, XObject Written)> members = [];
    readonly List<(Component Component, XElement Written)> made = [];

    public SceneObject? ReadTemplate()
    {
        var element = file.Xml();
        var root = Build(element, null);
        if (root != null && element.Attribute("name") == null)
            root.Name = file.Name;
        SetMembers();
        return root;
    }

    /// <returns>The roots, in no scene yet.</returns>
    public SceneObject[]? ReadScene()
    {
        var element = file.Xml();
        if (element.Name != "Scene")
        {
            file.Error(element, "a scene begins with <Scene>");
            return null;
        }

        // A common parent while reading lets references cross from one root to another.
        var holder = SceneObject.NewTemplate("");
        foreach (var child in element.Elements())
            Build(child, holder);
        SetMembers();

        var roots = holder.Transform.Children();
        for (var i = roots.Count - 1; i >= 0; i--)
            roots[i].Detach();
        return [.. roots.Select(root => root.Host)];
    }

    /// <summary>
    /// Transform is left out because an object has one already, so no element may add another.
    /// </summary>
    static bool IsComponent(Type? type) =>
        type is { IsAbstract: false } && type.IsSubclassOf(typeof(Component)) && type != typeof(Transform);

    /// <summary>The object's component that has this member, the preferred one first.</summary>
    static Component? OwnerOf(string path, SceneObject host, Component? preferred)
    {
        // A preferred component is the only one asked: if it lacks the member, the answer is null
        // and not another component.
        if (preferred != null)
            return MemberTable.Path(preferred.GetType(), path, MemberUse.Authored) == null ? null : preferred;

        // The transform comes last, so a component's member hides a transform's member of the same
        // name.
        return host.Components.Append(host.Transform)
            .FirstOrDefault(component => MemberTable.Path(component.GetType(), path, MemberUse.Authored) != null);
    }

    /// <summary>A capitalised name that is no member is taken for a misspelt component, and reported as that.</summary>
    static bool NamesAChild(string name, SceneObject host, Component? own) =>
        name is "Object" or "Use"
        || IsComponent(TypeTable.Find(name))
        || (char.IsUpper(name[0]) && OwnerOf(name, host, own) == null);

    SceneObject? Build(XElement element, SceneObject? parent)
    {
        var kind = element.Name.LocalName;
        if (kind == "Use")
            return Use(element, parent);

        var type = TypeTable.Find(kind);
        var unknown = kind != "Object" && !IsComponent(type);
        if (unknown)
            file.Error(element, $"there is no component \"{kind}\"");

        // One of an unknown kind stays as a plain object, so that its children still load.
        var host = SceneObject.NewTemplate(kind, parent);
        // For a Door element with speed="2", the Door is added first and passed as own, so speed
        // goes to it without a search. For Object, own is null and the member's name picks the
        // component.
        Describe(host, IsComponent(type) ? Add(host, type!, element) : null, element, quietly: unknown);
        return host;
    }

    SceneObject? Use(XElement element, SceneObject? parent)
    {
        var path = (string?)element.Attribute("template") ?? "";
        var template = Packaged.Named<SceneObject>(path);
        if (template == null)
        {
            file.Error(element, $"there is no template \"{path}\"");
            // A missing model is replaced, so that the element's children and changes still have
            // an object to land on. Any other missing template drops the element with its
            // children.
            if (!path.EndsWith(".glb", StringComparison.OrdinalIgnoreCase))
                return null;

            template = StandIn.Model(path);
        }

        var copy = template.CopyAsTemplate(template.Name);
        if (parent != null)
            copy.Transform.Attach(parent.Transform);
        Describe(copy, null, element, quietly: false, "template");
        return copy;
    }

    /// <summary>Applies an element's attributes and children to an object that exists.</summary>
    /// <param name="own">The component that the element names; null lets the member's name choose one.</param>
    /// <param name="quietly">Unknown members follow from an error that has been reported already.</param>
    void Describe(SceneObject host, Component? own, XElement element, bool quietly, params ReadOnlySpan<string> except)
    {
        foreach (var attribute in element.Attributes())
        {
            var name = attribute.Name.LocalName;
            // The object's own names, such as name or position, are tried first, so here they
            // never reach a component. An unknown kind still gets these; only the rest is passed
            // over quietly.
            if (!except.Contains(name) && !SetOnObject(host, name, attribute) && !quietly)
                Assign(host, own, name, attribute);
        }

        foreach (var child in element.Elements())
        {
            var name = child.Name.LocalName;
            // The order of the tests matters: a name that is both a component type and a member
            // makes a child object. Elements, unlike attributes, are not tried as the object's own
            // names.
            if (name == "Component")
                AddComponent(host, child);
            else if (name == "Set")
                Override(host, own, child);
            else if (NamesAChild(name, host, own))
                Build(child, host);
            else if (!quietly)
                Assign(host, own, name, child);
        }
    }

    Component Add(SceneObject host, Type type, XElement element)
    {
        made.Add((host.Add(type), element));
        return made[^1].Component;
    }

    void AddComponent(SceneObject host, XElement element)
    {
        var name = (string?)element.Attribute("type") ?? "";
        if (TypeTable.Find(name) is var type && !IsComponent(type))
        {
            file.Error(element, $"there is no component \"{name}\"");
            return;
        }

        var component = Add(host, type!, element);
        // Nothing is tried on the object here, so name or active means a member of the component.
        // One that it lacks is reported later by ValueReader.
        foreach (var attribute in element.Attributes().Where(attribute => attribute.Name != "type"))
            members.Add((host, component, attribute.Name.LocalName, attribute));
        foreach (var child in element.Elements())
        {
            if (child.Name == "Set")
                Override(host, component, child);
            else
                members.Add((host, component, child.Name.LocalName, child));
        }
    }

    /// <summary>
    /// Changes the object, or with "object" one below it; its other attributes and children count as that object's own.
    /// </summary>
    void Override(SceneObject host, Component? own, XElement element)
    {
        if ((string?)element.Attribute("object") is { } path)
        {
            // Looked up at once, so only objects that stand already are found: those of a copied
            // template and those of earlier elements. The outer component is then dropped, as it
            // belongs to another object.
            var inner = host.AllBelow<Transform>()
                .Select(below => below.Host.Matching(path))
                .FirstOrDefault(found => found != null);
            if (inner == null)
            {
                file.Error(element, $"there is no object \"{path}\" in {host.Name}");
                return;
            }

            (host, own) = (inner, null);
        }

        if ((string?)element.Attribute("component") is { } name)
        {
            own = TypeTable.Find(name) is { } type ? host.Get(type) : null;
            if (own == null)
            {
                file.Error(element, $"{host.Name} has no component \"{name}\"");
                return;
            }
        }

        if ((string?)element.Attribute("member") is { } member)
        {
            // Components are tried before the object's own names, the reverse of plain attributes.
            // With member="active" and no component that has it, OwnerOf gives null, SetOnObject
            // sets host.Active and Assign is not reached. If that fails too, another component
            // with the member is taken, or else own, so that the error names its type.
            if (element.Attribute("value") is not { } value)
                file.Error(element, "a member needs a value");
            else if (OwnerOf(member, host, own) is var owner && (owner != null || !SetOnObject(host, member, value)))
                Assign(host, owner.Alive ?? OwnerOf(member, host, null).Alive ?? own, member, value);
            Describe(host, own, element, quietly: false, "object", "component", "member", "value");
        }
        else
        {
            // Without member, the value attribute is not held back and counts as a member's name
            // like any other.
            Describe(host, own, element, quietly: false, "object", "component");
        }
    }

    void Assign(SceneObject host, Component? own, string member, XObject written)
    {
        // A given component is taken without asking whether it has the member; ValueReader reports
        // it if not. Without one, a member that no component has is reported here and dropped.
        var owner = own.Alive ?? OwnerOf(member, host, null);
        if (owner == null)
            file.Error(written, $"no component of {host.Name} has a member \"{member}\"");
        else if (owner is Transform)
            SetOnTransform(host, member, written);
        else
            members.Add((host, owner, member, written));
    }

    // Through the setters and at once: a transform has caches that must hear of it.
    void SetOnTransform(SceneObject host, string member, XObject written)
    {
        var place = host.Transform;
        values.Set(place, member, written);
        place.SetLocal(place.LocalPosition, place.LocalRotation, place.LocalScale);
    }

    /// <returns>False if objects have no such attribute.</returns>
    bool SetOnObject(SceneObject host, string name, XAttribute attribute)
    {
        var text = attribute.Value;
        try
        {
            switch (name)
            {
                case "name":
                    host.Name = text;
                    return true;
                case "active":
                    host.Active = Parse<bool>();
                    return true;
                case "tag":
                    host.Tag = text;
                    return true;
                case "layer":
                    // A layer's name is tried before its number, which must be 0 to 31: "31"
                    // passes and "32" is refused.
                    host.Layer = LayerTable.Number(text) is >= 0 and var named ? named
                        : byte.TryParse(text, out var number) && number < 32 ? number
                        : throw new FormatException($"there is no layer \"{text}\"");
                    return true;
                case "position":
                    host.Transform.LocalPosition = Parse<Vector3>();
                    return true;
                case "rotation":
                    host.Transform.LocalRotation = Parse<Quaternion>();
                    return true;
                case "scale":
                    host.Transform.LocalScale = Parse<Vector3>();
                    return true;
                default:
                    return false;
            }
        }
        catch (FormatException e)
        {
            file.Error(attribute, $"{name}: {e.Message}");
            // True although the value was wrong: the name is known, and false would make the
            // caller look for a component member of that name.
            return true;
        }

        T Parse<T>() => (T)values.Parse(typeof(T), text)!;
    }

    void SetMembers()
    {
        foreach (var (scope, target, member, written) in members)
        {
            values.Scope = scope;
            values.Set(target, member, written);
        }

        // Runs after the last member is set, so OnRead can count on the file's other components
        // having had their values too. Components copied with a template are not in this list.
        // Errors are reported at the component's own element.
        foreach (var (component, written) in made)
            component.OnRead(text => file.Error(written, text));
    }
}
