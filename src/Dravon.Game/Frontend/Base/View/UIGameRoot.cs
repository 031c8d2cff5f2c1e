namespace Dravon;

/// <summary>Holds a UI root of the base view with its camera, and hides them until they are asked for.</summary>
public sealed class UIGameRoot : MonoSingleton<UIGameRoot>
{
    public UIRoot? UIRoot { get; private set; }

    public Camera? UICamera { get; private set; }

    protected override void OnStarted()
    {
        (UIRoot, UICamera) = (Get<UIRoot>(), Host.Below<Camera>());
        _ = Instance; // found now, while it is still active
        Host.Active = false;
    }
}
