namespace Dravon;

/// <summary>Keeps a camera for models in the frame of the interface, so that each stands on its element.</summary>
[StepOrder(950)]
public sealed class UIModelCamera : Script
{
    Camera? view;

    protected override void OnCreated() => view = Get<Camera>();

    protected override void OnLateStep()
    {
        if (view == null || MenuController.MainUICamera.Alive is not { } main)
            return;

        view.OrthographicSize = main.OrthographicSize;
        view.Aspect = main.Aspect;
        var place = main.Transform.Position with { Z = Transform.Position.Z };
        if (place != Transform.Position)
            Transform.Position = place;
    }
}
