namespace Dravon;

/// <summary>The counters of what the player owns.</summary>
public sealed partial class ResourceManager
{
    public static void BindStats()
    {
    }
}
