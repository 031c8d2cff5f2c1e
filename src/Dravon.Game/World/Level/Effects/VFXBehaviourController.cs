namespace Dravon;

/// <summary>Ties one effect to a state or a parameter of an animator.</summary>
public sealed class VFXBehaviourController
{
    public enum ControlSourceType
    {
        /// <summary>A state shows or hides the target.</summary>
        Anim,

        /// <summary>A parameter from 0 to 1 scrubs the target's clip.</summary>
        Curve,
    }

    public SceneObject? ControlTarget;
    public string ControlSourceName = "";
    [Runtime] public int ControlSourceNameHash;

    /// <summary>The target shows only during the state; otherwise it is hidden only then.</summary>
    public bool ActiveOnAnim;

    [AlsoNamed("controlSourceType")] public ControlSourceType SourceType;
}
