namespace QOR;

/// <summary>Lets any object or component ask for the clock it runs on.</summary>
public static class TimeModifierExtensions
{
    public static ITimeModifier TimeModifier(this SceneObject go) => Dravon.TimeModifier.GetTimeModifier(go);

    public static ITimeModifier TimeModifier(this Component component) => component.Host.TimeModifier();

    public static ITimeModifier TimeModifier(this SceneObject go, TimeModifierRef cache) => cache.GetTimeModifier(go);

    public static ITimeModifier TimeModifier(this Component component, TimeModifierRef cache) =>
        cache.GetTimeModifier(component);
}
