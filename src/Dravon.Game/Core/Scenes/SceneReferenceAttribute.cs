namespace Dravon;

/// <summary>How objects with this component are named in a backdrop, and whether a scene can run with them.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class SceneReferenceAttribute(string referenceSuffix, bool canRunInReferenceScene) : Attribute
{
    public string ReferenceSuffix() =>
        canRunInReferenceScene || referenceSuffix.Length == 0 ? referenceSuffix : $"{referenceSuffix} [CANNOT RUN]";

    public bool CanRunInReferenceScene() => canRunInReferenceScene;
}
