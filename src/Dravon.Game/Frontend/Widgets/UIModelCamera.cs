namespace Dravon;

/// <summary>Keeps a camera for models in the frame of the interface, so that each stands on its element.</summary>
[StepOrder(950)]
public sealed class UIModelCamera : Script
{
    Camera? view;

    /// <summary>The interface that it is part of; the menus if it stands beside them.</summary>
    UIRoot? root;

    protected override void OnCreated() => (view, root) = (Get<Camera>(), Host.Above<UIRoot>());

    protected override void OnLateStep()
    {
        if (view == null || (root.Alive?.CameraUI.Alive ?? MenuController.MainUICamera).Alive is not { } main)
            return;

        view.OrthographicSize = main.OrthographicSize;
        view.Aspect = main.Aspect;
        var place = main.Transform.Position with { Z = Transform.Position.Z };
        if (place != Transform.Position)
            Transform.Position = place;
    }
}
