namespace Dravon;

/// <summary>The themes and weathers of islands, and what dresses their ground.</summary>
public sealed partial class ThemeManager : MonoSingletonAuto<ThemeManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("GroundDressingDefs.JSON", _ => { });

    public static string CurrentTheme => MetaConstsManager.MetaConsts.DefaultTheme;

    public static Dictionary<string, List<string>> ResolveAssetPaths(string[] paths, string[] basePaths) => [];
}
