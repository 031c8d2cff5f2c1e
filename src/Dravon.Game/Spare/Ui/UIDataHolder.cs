namespace Dravon;

/// <summary>Lets a scene carry templates for its screen to copy.</summary>
public sealed class UIDataHolder : Script
{
    public List<SceneObject> Templates = [];
}
