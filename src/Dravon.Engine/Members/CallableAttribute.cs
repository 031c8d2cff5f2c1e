namespace Dravon.Engine;

/// <summary>
/// A method that <see cref="SceneObject.Send"/> and clip events may call by name, with one argument or none.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class CallableAttribute : Attribute;
