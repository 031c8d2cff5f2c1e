namespace Dravon;

/// <summary>The root of a menu scene; it says how the screen that lives there comes and goes.</summary>
public sealed class MenuSceneRoot : SceneRoot
{
    /// <summary>Whether the screen plays its timelines. If not, its transitions end at once.</summary>
    public bool ProcessTransitions;

    /// <summary>Whether the overlay that all screens share takes part.</summary>
    public bool ProcessDefaultTransition;
    public int DefaultTransitionZIndex = 200;
    public bool DefaultTransitionFadeTopStrip;

    /// <summary>A label for the reader of the scene.</summary>
    public string MenuMode = "????";
}
