namespace Dravon;

/// <summary>Values that a build may override by name. This build overrides none.</summary>
public static class BuildTweaks
{
    public static string GetValue(string key) => "";
}
