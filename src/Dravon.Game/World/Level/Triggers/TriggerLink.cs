namespace Dravon;

/// <summary>Says what is called when an event is raised.</summary>
public sealed class TriggerLink
{
    public string TriggerEvent = "";

    /// <summary>The call goes to all components of its object.</summary>
    public Component? TargetComponent;

    public string TargetFunction = "";

    // What an editing tool remembers.
    public bool FoldoutState = true;
    public SceneObject? TargetObject;
}
