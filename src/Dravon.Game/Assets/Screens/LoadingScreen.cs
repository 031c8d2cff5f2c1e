namespace Dravon;

/// <summary>Covers every change of level with a picture and the spinner, and on the way out with a hint.</summary>
/// <remarks>Its scene is loaded at the first use and then stays, switched off.</remarks>
public sealed class LoadingScreen : MonoSingleton<LoadingScreen>
{
    const string SceneName = "LoadingScreen", Group = "LS";
    const int RootZIndex = 4;

    /// <summary>Loading is mostly faster than reading, so the hint stays so long, over the boat that lands.</summary>
    const float HintSeconds = 5;

    const float HintFadeSeconds = 0.3f;

    const string HintPrefix = "HINT_";
    const char FirstHint = 'A';

    /// <summary>Shares of the picture, from its upper left.</summary>
    public Vector2 SpinnerPositionHints, SpinnerPositionNoHints;

    public SceneObject? UiCamera, TitleCamera;
    public UIRoot UiRoot = null!;
    public SceneObject AnimationRoot = null!;

    [UIField(Group)] UIGrid uiGridRoot = null!;
    [UIField(Group)] UIBorder uiBorder_versionNumber = null!;
    [UIField(Group)] UITextBlock uiTextBlock_versionNumber = null!;
    [UIField(Group)] UIGrid uiGrid_hints = null!;
    [UIField(Group)] UITextBlock uiTextBlock_hints = null!;

    /// <summary>Takes the spinner's place beside the hint once nothing loads any more.</summary>
    [UIField(Group)] UIImage uiImage_hint = null!;

    [UIField(Group)] UIImage uiImage_loadingScreen = null!;
    [UIField(Group)] UIImage uiImage_title = null!;
    [UIField(Group)] UIElement uiGrid_spinnerNoHint = null!;

    OrderedDictionary<string, string>? loadingScreenMap;
    string loadingLevel = "", currentScreenKey = "A";
    bool runTitleAnimation;
    double shownAt;
    Routine? hintOverLevel;
    LogoAnimController? titleAnimation;
    AssetRef? assetRef;

    public bool SpinnerActive { get; private set; }

    public static Steps Load(string levelName)
    {
        if (!ValidInstance())
            yield return GameFlow.StartRoutine(SceneHelper.LoadSceneAdditive(SceneName));

        Instance.loadingLevel = levelName;
        yield return GameFlow.StartRoutine(Instance.LoadAndShow());
    }

    /// <summary>
    /// Nothing loads any more. The picture may be kept from here on, and the spinner, which is drawn over all, is in none.
    /// </summary>
    public static Steps Rest()
    {
        if (CachedInstance.Alive is not { } screen)
            yield break;

        screen.HideSpinner();
        screen.uiImage_hint.SetDrawn(true);
        yield return Core.WaitForEndOfFrames(2);
    }

    public static void Unload() => CachedInstance.Alive?.UnloadAndHide();

    public static string LoadingScreenPath(string fileName)
    {
        var (folder, suffix) = UIManager.Definition == UIDefinition.HD ? ("HD", "@2x") : ("SD", "");
        return $"Assets/Content/Base/Interface/LoadingScreens/Materials/{folder}/{fileName}{suffix}.mat";
    }

    /// <summary>The rotation stays on its last picture.</summary>
    public string NextScreenKey(string currentScreenKey) => loadingScreenMap is { Count: > 0 } map
        ? map.GetAt(Math.Min(map.IndexOf(currentScreenKey) + 1, map.Count - 1)).Key
        : currentScreenKey;

    /// <summary>Ends at once at the first load of a boot, whose logo has only just played.</summary>
    public Steps RunTitleAnimation()
    {
        if (!runTitleAnimation || titleAnimation == null)
            yield break;

        titleAnimation.CreateAnim();
        yield return Core.WaitForEndOfFrames(4);
        titleAnimation.PlayAnim();
        ShowAnimatedTitle(true);
        while (!titleAnimation.UpdateAnim())
            yield return Wait.Frame;
    }

    public void Show(bool state)
    {
        hintOverLevel?.Stop();
        hintOverLevel = null;
        ShowAnimatedTitle(false);
        AnimationRoot.Active = state;
        ShowInterface(state);
    }

    public void ShowSpinner(float x, float y)
    {
        SpinnerActive = true;
        ActivityIndicatorView.StartActivityIndicator(x, y, atOnce: true);
    }

    public void HideSpinner()
    {
        SpinnerActive = false;
        ActivityIndicatorView.StopActivityIndicator();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        UIFieldAttribute.BindGroupElements(Group, Host, this);
        titleAnimation = LogoAnimController.FindLogoAnimController(Host);
    }

    protected override void OnDestroyed()
    {
        HideSpinner();
        base.OnDestroyed();
    }

    void ShowInterface(bool state)
    {
        UiRoot.Host.Active = Enabled = state;
        UiCamera.Alive?.Active = state;
        uiGridRoot.SetDrawn(state);
    }

    static OrderedDictionary<string, string> InitLoadingScreenMap()
    {
        var map = new OrderedDictionary<string, string>();
        foreach (var (key, fileName) in Pairs.Texts(MetaConstsManager.MetaConsts.LoadingScreenMap))
            map[key] = LoadingScreenPath(fileName);

        return map;
    }

    Steps LoadAndShow()
    {
        loadingScreenMap ??= InitLoadingScreenMap();
        runTitleAnimation = !SplashScreen.ValidInstance();
        uiBorder_versionNumber.Visibility = UIElement.VisibilityType.Hidden;
        uiTextBlock_versionNumber.Text = $"Version : {GlobalVersion.Version}";

        if (!loadingScreenMap.ContainsKey(currentScreenKey))
            currentScreenKey = NextScreenKey(currentScreenKey);
        yield return Wait.For(LoadLoadingScreen(uiImage_loadingScreen, currentScreenKey));
        ShowHints(uiGrid_hints, uiTextBlock_hints);
        currentScreenKey = NextScreenKey(currentScreenKey);

        GameFlowController.ShowDefaultCamera(false);
        shownAt = Clock.UnscaledNow;
        Show(true);
        UiRoot.ZIndex = RootZIndex;
        UiRoot.ForceUpdate();
    }

    Steps LoadLoadingScreen(UIImage uiImage, string lsKey)
    {
        if (!loadingScreenMap!.TryGetValue(lsKey, out var path))
            yield break;

        yield return assetRef = AssetManager.LoadAsset(path, asyncLoad: false);
        yield return Core.WaitForEndOfFrames(2);
        uiImage.ImageMaterial = assetRef.GetAsset<Material>();
    }

    void ShowHints(UIElement root, UITextBlock textBlock)
    {
        var key = NextHintKey();
        textBlock.Text = key == null ? "" : TextManager.TokenisedMsg(key);
        root.SetDrawn(key != null);
        uiImage_hint.SetDrawn(false);
        uiGrid_spinnerNoHint.SetDrawn(key == null);

        var spinnerPosition = key != null ? SpinnerPositionHints : SpinnerPositionNoHints;
        ShowSpinner(spinnerPosition.X, spinnerPosition.Y);
    }

    /// <summary>The mission's own hint, or the next: they take turns, also after another start.</summary>
    /// <returns>Null on the way home, which is over before anybody could read one.</returns>
    string? NextHintKey()
    {
        if (loadingLevel == LevelData.FrontEnd || MissionManager.ActiveMissionInstance is not { } mission)
            return null;
        if (TextManager.GetHasMessage(HintPrefix + mission.MissionUID))
            return HintPrefix + mission.MissionUID;

        var next = (char)PlayerPrefsHelper.ReadInt(HintPrefix, FirstHint);
        if (!TextManager.GetHasMessage(HintPrefix + next))
            next = FirstHint;
        PlayerPrefsHelper.WriteInt(HintPrefix, next + 1);
        return HintPrefix + next;
    }

    /// <summary>A still picture of the title stands in until its animation takes over from the same pose.</summary>
    void ShowAnimatedTitle(bool animated)
    {
        TitleCamera.Alive?.Active = animated;
        uiImage_title.SetDrawn(!animated);
    }

    void UnloadAndHide()
    {
        HideSpinner();
        var hasHint = uiGrid_hints.GetIsVisibleInHierarchy();
        Show(false);
        uiImage_loadingScreen.ImageMaterial = null;
        assetRef?.UnloadAsset();
        assetRef = null;
        if (hasHint)
            hintOverLevel = Run(ShowHintOverLevel());
    }

    Steps ShowHintOverLevel()
    {
        ShowInterface(true);
        var camera = UiCamera.Alive?.Get<Camera>();
        var covering = uiGridRoot.Children.Where(part => part != uiGrid_hints && part.GetIsVisibleInHierarchy()).ToList();
        try
        {
            camera.Alive?.Clear = Clearing.Depth;
            covering.ForEach(part => part.SetDrawn(false));
            uiImage_hint.SetDrawn(true);
            while (Clock.UnscaledNow - shownAt < HintSeconds)
                yield return Wait.Frame;
            uiGrid_hints.Host.GetOrAdd<UIFader>().Fade(show: false, HintFadeSeconds);
            yield return Wait.RealSeconds(HintFadeSeconds);
        }
        finally
        {
            camera.Alive?.Clear = Clearing.Colour;
            covering.ForEach(part => part.SetDrawn(true));
            uiImage_hint.SetDrawn(false);
        }

        hintOverLevel = null;
        Show(false);
    }
}
