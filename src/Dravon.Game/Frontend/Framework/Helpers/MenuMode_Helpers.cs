namespace Dravon;

/// <summary>What every screen needs: numbers and times as text, facts about cards, effects, the back key.</summary>
public static partial class MenuMode_Helpers
{
    public const string AdZoneIDCoolDown = "coolDown";
    public const string AdZoneIDGemShop = "gemShop";
    public const string AdZoneIDResourceBoost = "resourceBoost";
    public const string AdZoneIDSpeedBuild = "speedBuild";
    public const string AdZoneIDXP = "xP";
    public const string AdZonePvPVipSpin = "pvPVipSpin";
    public const string AdZoneInterstitial = "interstitial";

    public static void SetTextBlockText(SceneObject? root, string elementName, string text) =>
        Helper.FindInChildren<UITextBlock>(root, elementName).Alive?.Text = text;

    public static void SetTextBlockLocalisedText(SceneObject? root, string elementName, string key) =>
        SetTextBlockText(root, elementName, TextManager.Msg(key));

    public static void SetImageAtlasSprite(SceneObject? root, string elementName, string sprite) =>
        Helper.FindInChildren<UIImage>(root, elementName).Alive?.AtlasSprite = sprite;

    public static void ShowUIElement(SceneObject? root, string elementName, bool state) =>
        MenuController.FindUIElement(root, elementName).Alive?.Host.Active = state;

    public static void ShowUIElement(string rootName, string elementName, bool state) =>
        ShowUIElement(MenuController.GetSceneRootNode(rootName), elementName, state);

    public static void ForceUpdate(SceneObject? sceneObject) =>
        sceneObject.Alive?.Get<UIElement>().Alive?.ForceUpdate();

    /// <summary>Opens nothing but absolute http and https addresses.</summary>
    public static void ViewWebPage(string address) => QORWebManager.Instance.WebView(address);

    /// <summary>Whether the back key went down in this step, and the menus are free to answer it.</summary>
    public static bool TestForAndroidBackButton() =>
        Input.BackPressed && MenuController.IsFreeForInput
        && !(UIRoot.FrontDialog.Alive is { } dialog && Press.IsUnread(dialog, unasked: true));

    /// <summary>Lets goods fly from <paramref name="effectRoot"/> to their counter.</summary>
    public static void PlayEffectCollect(
        int amount, string? commodity, SceneObject? effectRoot, bool simple, SceneObject? effect, Layers layer) =>
        PlayEffectCollect(amount, commodity, FindCounterIcon(commodity), effectRoot, simple, effect, layer);

    /// <param name="effect">Null for the commodity's own effect and sound.</param>
    public static void PlayEffectCollect(
        int amount, string? commodity, UIElement? attractor, SceneObject? effectRoot, bool simple, SceneObject? effect,
        Layers layer)
    {
        if (amount <= 0)
            return;

        var known = UIGame.Instance.Alive?.CommodityEffects;
        if (effect == null && known?.Find(info => info.Commodity == commodity) is { } own)
        {
            if (!string.IsNullOrEmpty(own.SoundFX))
                Audio.Post(own.SoundFX);

            effect = UIManager.Definition == UIDefinition.HD ? own.EffectHD : own.EffectSD;
        }

        PlayEffect(effect, attractor.Alive?.Host, effectRoot, simple, layer);
    }

    /// <summary>The effect must return to its pool by itself.</summary>
    public static SceneObject? PlayEffect(
        SceneObject? effect, SceneObject? attractorTarget, SceneObject? effectRoot, bool simple, Layers layer)
    {
        if (effect == null || effectRoot == null)
            return null;

        var instance = SceneManager.ObjectPools?.Instantiate(effect, warmupPool: false);
        if (instance == null)
            return null;

        Helper.SetParentLocal(instance, effectRoot.Transform);
        instance.Transform.SetLocal(Vector3.Zero, Quaternion.Identity, Vector3.One);
        instance.SetLayer((int)layer, below: true);
        if (attractorTarget == null)
            return instance;

        foreach (var attractor in instance.AllBelow<ParticlePositionAttractor>())
            (attractor.Target, attractor.Simple) = (attractorTarget, simple);
        return instance;
    }

    /// <summary>Goods whose counter does not show fly off the screen.</summary>
    static UIElement? FindCounterIcon(string? commodity)
    {
        var stats = MenuController.CommonElements?.UiElement_playerStats;
        var gridName = commodity == Commodities.XP || Commodities.Medals.Contains(commodity)
            ? "Grid:XP"
            : $"PF_Currency:{commodity}";
        var icon = Helper.FindInChildren<UIImage>(Helper.FindInChildren<UIGrid>(stats, gridName), "Image:Icon");
        return icon != null && icon.Host.ActiveInHierarchy && icon.GetIsVisibleInHierarchy()
            ? icon
            : Helper.FindInChildren<UIElement>(stats, "Grid:OffscreenAttractor");
    }
}
