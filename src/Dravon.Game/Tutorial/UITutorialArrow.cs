namespace Dravon;

/// <summary>The pointer that shows the player what to touch.</summary>
public sealed partial class UITutorialArrow : Script
{
    public static bool IsActive() => SceneObject.First<UITutorialArrow>() != null;

    public static void OnMenuModeChanged()
    {
    }
}
