namespace Dravon;

/// <summary>Shows a model's toy-sized props at home, and its man-sized ones in a raid.</summary>
/// <remarks>The level builder sees to what it builds. Put this on a model that is shown anywhere else.</remarks>
public class IslandDetail : Script
{
    /// <summary>Whether the model has the size it has in a raid.</summary>
    protected bool IsNear => Transform.WorldScale.X > (1 + LevelBuilder.InGameGroundScalar) / 2;

    public static void ShowBelow(SceneObject model, bool near)
    {
        if (model.Name is "Near" or "Far")
            model.Active = near == (model.Name == "Near");
        for (var i = 0; i < model.Transform.ChildCount; i++)
            ShowBelow(model.Transform.Child(i).Host, near);
    }

    protected override void OnCreated() => ShowBelow(Host, IsNear);
}
