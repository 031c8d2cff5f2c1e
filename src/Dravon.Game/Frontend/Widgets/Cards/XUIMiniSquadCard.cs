using VisibilityType = Dravon.UIElement.VisibilityType;

namespace Dravon;

/// <summary>The small tile that shows one card: a squad member, goods, a placeholder or a text.</summary>
/// <remarks>
/// Its owner binds it once to a copy of MiniSquadCard.prefab, populates it as often as it likes, updates it in every
/// step while it shows, and cleans it up at the end.
/// </remarks>
public sealed partial class XUIMiniSquadCard
{
    public const float DefaultCardWidth = 200;
    public const float DefaultCardHeight = 240;

    /// <summary>How long each card shows where several take turns on one tile.</summary>
    public const float ContentCycleTime = 3;

    const float FadeSeconds = 0.2f;

    static readonly Colour ColourBorderMystery = Colour.FromBytes(74, 125, 158);
    static readonly Colour ColourCardBkgndDefault = Colour.FromBytes(196, 213, 214);
    static readonly Colour ColourCardBkgndMystery = Colour.FromBytes(47, 88, 118);
    static readonly Colour ColourCardBkgndCommodity = Colour.FromBytes(26, 26, 26);

    readonly XUIImageLoader imageLoader = new();
    SceneObject? goObject;
    UIButton? uiButton;
    UIBorder? uiBorderCardBackground, uiBorderMain, uiBorderRarity, uiBorderShade;
    UIImage? uiImageCard, uiImageMystery, uiImageSign;
    UITextBlock? uiTextBlockMystery, uiTextBlockCard;
    bool autoLoadImage = true;
    MetaCard? metaCard;
    int cardRank = -1;
    string cardIcon = "";
    DamageElement attackType = DamageElement.Undefined;

    // What a grey-out takes away, and gives back.
    Colour borderColour = Colour.White, backgroundColour = Colour.White;
    bool disableShowAsGreyedOut, showAsGreyedOut;

    static CardDefinitionManager Definitions => CardDefinitionManager.Instance;

    SquadCardDefinition? SquadDefinition => Definitions.CardDefinition<SquadCardDefinition>(metaCard?.FID);

    public static float GetCardHeight(float width) => width * DefaultCardHeight / DefaultCardWidth;

    public static float GetCardWidth(float height) => height * DefaultCardWidth / DefaultCardHeight;

    public static Colour GetAsGrey(Colour colour)
    {
        var light = 0.2126f * colour.R + 0.7152f * colour.G + 0.0722f * colour.B;
        return new(light, light, light);
    }

    /// <returns>The new tile, for the caller to size and put into a panel.</returns>
    public SceneObject CreateAndBind(bool autoLoadImage = true)
    {
        var tile = MenuControllerAssets.Instance.UiPrefabs.PrefabMiniSquadCard!.Copy();
        Bind(tile, autoLoadImage);
        return tile;
    }

    /// <param name="autoLoadImage">False leaves the picture to <see cref="LoadImage"/>.</param>
    public void Bind(SceneObject goParent, bool autoLoadImage = true)
    {
        (goObject, this.autoLoadImage, onClickDelegate) = (goParent, autoLoadImage, null);
        foreach (var link in goParent.AllBelow<PrefabLink>())
            link.Initialise();

        uiButton = goParent.Get<UIButton>();
        uiBorderCardBackground = goParent.Need<UIBorder>("Border: Card Background");
        uiBorderMain = goParent.Need<UIBorder>("Border: Main");
        uiBorderRarity = goParent.Below<UIBorder>("Border: Rarity");
        uiBorderShade = goParent.Below<UIBorder>("Border: Shade");
        uiImageCard = goParent.Need<UIImage>("Image: Card");
        uiImageMystery = goParent.Below<UIImage>("Image: Mystery");
        uiImageSign = goParent.Below<UIImage>("Image: Sign");
        uiTextBlockMystery = goParent.Below<UITextBlock>("TextBlock: Mystery");
        uiTextBlockCard = goParent.Need<UITextBlock>("TextBlock: Card");
        imageLoader.Bind(uiImageCard, handleImageVisibility: true);
        BindBadges(goParent);
        BindShelf(goParent);
        HideDetails();
    }

    public SceneObject? GetObject() => goObject;

    public UIElement? GetUIElement() => goObject.Alive?.Get<UIElement>();

    public UIButton? GetButton() => uiButton;

    /// <summary>Null for a tile that shows a text or a placeholder.</summary>
    public MetaCard? GetMetaCard() => metaCard;

    public int GetCardRank() => cardRank;

    public DamageElement GetAttackColour() => attackType;

    public bool GetIsActive() => goObject != null && goObject.ActiveInHierarchy;

    public void SetActive(bool state) => goObject.Alive?.Active = state;

    public void SetVisibility(VisibilityType visibility) => GetUIElement().Alive?.Visibility = visibility;

    /// <summary>Does nothing while the picture loads or is there.</summary>
    /// <param name="onLoadComplete">Runs only if the picture comes, possibly inside the call.</param>
    public void LoadImage(Action? onLoadComplete = null)
    {
        if (cardIcon.Length > 0 && !imageLoader.GetIsLoading() && !imageLoader.GetIsLoaded())
            imageLoader.LoadFromPath(cardIcon, onLoadComplete);
    }

    public bool GetIsImageLoading() => imageLoader.GetIsLoading();

    public void DestroyImage()
    {
        imageLoader.CleanUp();
        if (cardIcon.Length > 0)
            uiImageCard.Alive?.Visibility = VisibilityType.Hidden;
    }

    public void CleanUp() => DestroyImage();

    public void SetSizeFromWidth(float width) => SetSize(width, GetCardHeight(width));

    public void SetSizeFromHeight(float height) => SetSize(GetCardWidth(height), height);

    /// <summary>Fits all that the tile shows to the size of its element.</summary>
    public void ApplyScale() => goObject.Alive?.Get<XUIBorderScaler>().Alive?.Apply();

    /// <summary>Makes a silhouette of the card, in the shade. Placeholders take no notice.</summary>
    public void SetGreyedOut(bool grey)
    {
        if (disableShowAsGreyedOut)
            return;

        (showAsGreyedOut, defaultCardImageColor) = (grey, null);
        Tint(grey ? Colour.Black : Colour.White);
        uiBorderShade.Alive?.SetDrawn(grey);
        uiImageElement.Alive?.TintColour = Colour.White.WithAlpha(grey ? 0 : 1);
        uiBorderMain.Alive?.Colour = grey ? GetAsGrey(borderColour) : borderColour;
        uiBorderCardBackground.Alive?.Colour = grey ? GetAsGrey(backgroundColour) : backgroundColour;
        if (grey && uiBorderOverlay != null)
            uiBorderOverlay.Colour = GetAsGrey(uiBorderOverlay.Colour);
    }

    public void SetCardImageAlpha(float alpha)
    {
        uiImageCard.Alive?.TintColour = uiImageCard!.TintColour.WithAlpha(alpha);
        uiBorderCardBackground.Alive?.Colour = uiBorderCardBackground!.Colour.WithAlpha(alpha);
    }

    public void BeginFadeIn() => Fade(EasingFunctions.EaseType.CubicEaseOut, from: 0, to: 1);

    public void BeginFadeOut() => Fade(EasingFunctions.EaseType.CubicEaseIn, from: 1, to: 0);

    public void ShowMysteryImage() => SetMysteryImage(true);

    public void HideMysteryImage() => SetMysteryImage(false);

    public void ShowImageText(string text) => ShowText(uiTextBlockCard, text);

    public void ShowImageMysteryText(string text) => ShowText(uiTextBlockMystery.Alive ?? uiTextBlockCard, text);

    public void HideImageText()
    {
        uiTextBlockCard.Alive?.SetDrawn(false);
        uiTextBlockMystery.Alive?.SetDrawn(false);
    }

    /// <summary>Both at once: a hidden element would still be stepped, and an inactive one keep its room.</summary>
    static void Switch(UIElement? element, bool on)
    {
        element.Alive?.Host.Active = on;
        element.Alive?.SetDrawn(on);
    }

    void ShowText(UITextBlock? block, string text)
    {
        HideImageText();
        block.Alive?.Text = text;
        block.Alive?.SetDrawn(true);
    }

    void SetMysteryImage(bool shown)
    {
        uiImageMystery.Alive?.Host.Active = shown;
        uiImageCard.Alive?.Host.Active = !shown;
    }

    void SetSize(float width, float height)
    {
        if (GetUIElement().Alive is { } element)
            (element.Width, element.Height) = (width, height);

        ApplyScale();
    }

    void Tint(Colour tint)
    {
        foreach (var image in (ReadOnlySpan<UIImage?>)
            [uiImageCard, uiImageRank, uiImagePrestige, uiImageXP, uiImageXPArrow, uiImageNew])
            image.Alive?.TintColour = tint;

        uiBorderRarity.Alive?.Colour = tint;
    }

    void Fade(EasingFunctions.EaseType ease, float from, float to)
    {
        var fader = goObject.Alive?.Below<UIFader>();
        fader.Alive?.RestoreOriginalMaterialColours();
        fader.Alive?.BeginFade(ease, from, to, FadeSeconds, delay: 0, refresh: true);
    }
}
