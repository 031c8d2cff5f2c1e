namespace Dravon.Engine;

public enum MouseButton
{
    Left,
    Right,
    Middle,
}
