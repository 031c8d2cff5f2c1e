namespace Dravon;

/// <summary>Shows a model's toy-sized props at home, and its man-sized ones in a raid.</summary>
public static class IslandDetail
{
    public static void ShowBelow(SceneObject model, bool near)
    {
        if (model.Name is "Near" or "Far")
            model.Active = near == (model.Name == "Near");
        for (var i = 0; i < model.Transform.ChildCount; i++)
            ShowBelow(model.Transform.Child(i).Host, near);
    }
}
