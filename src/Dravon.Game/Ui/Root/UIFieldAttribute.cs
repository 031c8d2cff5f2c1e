using System.Reflection;

namespace Dravon;

/// <summary>Marks a non-public field that is filled with the element of its name.</summary>
/// <param name="bindingElement">The element's name, if it is not the field's own.</param>
[AttributeUsage(AttributeTargets.Field)]
public sealed class UIFieldAttribute(string groupKey, string bindingElement = "") : Attribute
{
    public string GroupKey => groupKey;

    public string BindingElement => bindingElement;

    /// <summary>Fills the fields of one group, once. Of two elements with one name, the later stays.</summary>
    public static void BindGroupElements(string groupKey, SceneObject groupRoot, object bindingObject)
    {
        Dictionary<string, FieldInfo> fields = [];
        foreach (var field in bindingObject.GetType().GetFields(BindingFlags.Instance | BindingFlags.NonPublic))
        {
            if (field.GetCustomAttribute<UIFieldAttribute>() is { } mark && mark.GroupKey == groupKey)
                fields[mark.BindingElement == "" ? field.Name : mark.BindingElement] = field;
        }

        foreach (var element in groupRoot.AllBelow<UIElement>())
        {
            if (fields.TryGetValue(element.Name, out var field) && field.FieldType.IsInstanceOfType(element))
                field.SetValue(bindingObject, element);
        }
    }
}
