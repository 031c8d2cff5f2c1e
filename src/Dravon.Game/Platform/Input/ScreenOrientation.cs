namespace Dravon;

public enum ScreenOrientation
{
    Undetermined,
    Portrait,
    PortraitUpsideDown,
    LandscapeLeft,
    LandscapeRight,
}
