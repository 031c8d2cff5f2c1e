namespace Dravon;

/// <summary>The screen on which a captured resource base is arranged.</summary>
public sealed partial class MenuMode_RBaseEditor
{
    // Later: makes the map pins anew, if they show.
    public static void OnPathReshuffle() { }
}
