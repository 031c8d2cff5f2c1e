namespace Dravon.Engine;

/// <summary>Where the pictures of a run go.</summary>
public enum Display
{
    /// <summary>Nowhere: there is no device, and what is read back is blank.</summary>
    None,

    /// <summary>A real device that needs no screen. Only steps whose picture is asked for are drawn.</summary>
    Offscreen,

    /// <summary>The device of the player's screen, on which nothing shows.</summary>
    HiddenWindow,

    Window,
}
