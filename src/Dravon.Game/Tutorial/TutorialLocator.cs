namespace Dravon;

/// <summary>Tells the driver where the tutorial wants a touch.</summary>
/// <remarks>"Arrow" is what the hand points at, once it shows. "Guide" is a page that waits to be turned.</remarks>
public static class TutorialLocator
{
    const float TargetPixels = 16;

    public static void ServeDriver()
    {
        var locate = Driver.Locate;
        Driver.Locate = name => name switch
        {
            "Arrow" => LocateArrow(),
            "Guide" => LocatePage(),
            _ => locate?.Invoke(name),
        };
    }

    static Rect? LocateArrow()
    {
        if (!UITutorialArrow.IsDrawn || UITutorialArrow.TrackElement().Alive is not { } target)
            return null;
        if (target is UIControl || target.Children.Length > 0)
            return UILocator.Locate(target);

        // A mark over the world: the touch goes through it.
        var pixel = target.Root!.ActiveCamera!.WorldToScreen(target.Transform.Position).XY;
        return UIManager.Instance.ProcessControlEvents && !UIRoot.IsModalActive()
            ? new Rect(pixel - new Vector2(TargetPixels / 2), new Vector2(TargetPixels))
            : null;
    }

    static Rect? LocatePage() =>
        SceneObject.All<TutorialDialog>(inactive: false).FirstOrDefault(dialog => dialog.WaitsForTap).Alive is { } speaker
            ? UILocator.Locate(speaker.Host.Need<UIButton>("FullScreenButton"))
            : null;
}
