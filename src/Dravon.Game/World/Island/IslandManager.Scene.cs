namespace Dravon;

// The island that stands behind the menus, and the small pictures of the saved layouts.
public sealed partial class IslandManager
{
    const int PictureWidth = 256, PictureHeight = 183, PictureSamples = 2;

    /// <summary>Defenders and effects need a moment before they are worth a picture.</summary>
    const int FramesBeforePicture = 2;

    SceneObject? uiQuadrantRoot;

    public SceneObject? QuadrantRoot => uiQuadrantRoot;

    public static string LayoutPictureFile(string layoutKey) => Path.Combine(Files.Data, layoutKey + ".png");

    /// <returns>Empty if there is none, or if it cannot be read.</returns>
    public static byte[] ReadLayoutPicture(string layoutKey)
    {
        var file = LayoutPictureFile(layoutKey);
        try
        {
            return File.Exists(file) ? File.ReadAllBytes(file) : [];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{file} could not be read: {e.Message}");
            return [];
        }
    }

    public static void WriteIslandScreenGrab(string name, Camera cam)
    {
        var scale = UIManager.DefinitionScalar;
        var target = new RenderTarget((int)(PictureWidth * scale), (int)(PictureHeight * scale), PictureSamples);
        var picture = new Texture(target.Width, target.Height);
        var formerTarget = cam.Target;
        cam.Target = target;
        cam.Render();
        cam.Target = formerTarget;
        picture.Read(target, new RectInt(0, 0, target.Width, target.Height));
        try
        {
            SafeFile.Write(Path.Combine(Files.Data, name), picture.ToPng());
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{name} could not be written: {e.Message}");
        }

        Destroy(picture);
        Destroy(target);
    }

    /// <summary>Loads ahead what the player's own island is built from.</summary>
    public static Steps LoadHomeAssets()
    {
        ThemeManager.Instance.BindThemePVP();
        if (MapEditorManager.Instance.EditorIslandCards() is { } home)
            yield return Wait.For(LevelBuilder.Instance.LoadIslandAssets(home, isEditorLevel: true));
    }

    /// <param name="clanIndex">The icon of the owner's cartel; -1 for none.</param>
    /// <param name="delayedSpawn">False brings the defenders out at once.</param>
    public Steps BuildUIIsland(
        SceneObject? qRoot, IslandCards islandCards, int clanIndex, bool delayedSpawn, bool placementResourceLabels)
    {
        ReleaseUIIsland();
        yield return Wait.EndOfFrame;

        var builder = LevelBuilder.Instance;
        yield return Wait.For(builder.LoadIslandClanTextures(clanIndex));
        yield return Wait.For(builder.LoadIslandAssets(islandCards, isEditorLevel: true));
        yield return Wait.For(builder.BuildLevel(qRoot, islandCards, inEditMode: true, placementResourceLabels));
        builder.InstallIslandClanEmblems(qRoot);

        uiQuadrantRoot = qRoot.Alive ?? builder.QuadrantRoot.Alive?.Transform.Parent.Alive?.Host.Alive
            ?? builder.QuadrantRoot;
        if (uiQuadrantRoot == null || delayedSpawn)
            yield break;

        foreach (var spawner in uiQuadrantRoot.AllBelow<EnemyBaseSpawn>())
            (spawner.OverrideSpawnCap, spawner.SpawnTime) = (true, 0);
    }

    public bool ValidUIIsland(SceneObject? qRoot) => qRoot == uiQuadrantRoot;

    public void ReleaseUIIsland()
    {
        if (uiQuadrantRoot != null)
        {
            uiQuadrantRoot.Active = false;
            Helper.DestroyAllChildren(uiQuadrantRoot);
        }

        uiQuadrantRoot = null;
    }

    public void DisableUIIsland()
    {
        foreach (var building in QuadrantRoot.Alive?.AllBelow<BuildingController>() ?? [])
            building.Host.Active = false;
    }

    /// <param name="overrideTheme">Empty for the layout's own; so is the weather.</param>
    public void BuildLayoutEditorIsland(
        SceneObject? quadrantRoot, string layoutKey, string overrideTheme, string overrideWeather,
        bool showPlacementResourceLabels, Action? del) =>
        Run(BuildLayoutEditorIsland_Async(
            quadrantRoot, layoutKey, overrideTheme, overrideWeather, showPlacementResourceLabels, del));

    /// <summary>Draws the layouts whose picture is out of date. The one built last stays on show.</summary>
    public void BuildLayoutEditorIslandImages(
        SceneObject? quadrantRoot, string[] layoutKeys, string activeLayout, Camera ssCam, Action? del) =>
        Run(BuildLayoutEditorIslandImages_Async(
            quadrantRoot.Alive ?? QuadrantRoot, layoutKeys, activeLayout, ssCam, del));

    Steps BuildLayoutEditorIsland_Async(
        SceneObject? quadrantRoot, string layoutKey, string overrideTheme, string overrideWeather,
        bool showPlacementResourceLabels, Action? del)
    {
        ReleaseUIIsland();
        var editor = MapEditorManager.Instance;
        editor.SetEditLayout(layoutKey);
        editor.InvalidateIslandCards();
        var islandCards = editor.EditorIslandCards(refresh: true)!;

        var themes = ThemeManager.Instance;
        themes.SelectTheme(overrideTheme == "" ? LayoutTheme(islandCards, layoutKey) : overrideTheme);
        themes.SelectWeather(overrideWeather == "" ? LayoutWeather(islandCards, layoutKey) : overrideWeather);
        themes.BindThemePVP();
        yield return Run(
            BuildUIIsland(quadrantRoot, islandCards, LevelBuilder.PlayerClanIndex, delayedSpawn: false,
                showPlacementResourceLabels));

        yield return Packaged.Room;
        RenderSettingsController.Instance.Alive?.SetRenderSettingsMode(
            LevelBuilder.Instance.GetRequiredRenderSettingsMode(), true);
        quadrantRoot.Alive?.Active = true;
        del?.Invoke();
    }

    Steps BuildLayoutEditorIslandImages_Async(
        SceneObject? quadrantRoot, string[] keys, string activeLayout, Camera ssCam, Action? del)
    {
        foreach (var key in keys)
        {
            // All profiles share the files, so the machine remembers whose picture each one is.
            var (hashSetting, ownerSetting) = ("LayoutKey_" + key, "LayoutOwner_" + key);
            string owner = ProfileManager.Instance.GetUID();
            var hash = new IslandCards(key, null, null).LayoutHash(key);
            if (key != activeLayout && hash == PlayerPrefsHelper.ReadString(hashSetting, "")
                && Prefs.GetString(ownerSetting, "") == owner && File.Exists(LayoutPictureFile(key)))
                continue;

            yield return Run(
                BuildLayoutEditorIsland_Async(quadrantRoot, key, "", "", showPlacementResourceLabels: false, null));
            yield return Core.WaitForEndOfFrames(FramesBeforePicture);
            if (ssCam == null)
                break; // the screen has gone meanwhile

            WriteIslandScreenGrab(key + ".png", ssCam);
            PlayerPrefsHelper.WriteString(hashSetting, hash);
            Prefs.Set(ownerSetting, owner);
        }

        del?.Invoke();
    }
}
