namespace QOR;

/// <summary>The touches that the interface and the cameras share.</summary>
public sealed partial class InputManager : MonoSingletonAuto<InputManager>
{
    public static bool UseTouches { get; set; }

    public static int TouchCount => Input.Touches.Length;
}
