namespace Dravon;

/// <summary>The client's build number.</summary>
public static class GlobalVersion
{
    public const string Version = "58981";
}
