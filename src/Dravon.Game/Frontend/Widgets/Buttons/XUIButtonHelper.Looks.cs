using static Dravon.XUIButton;
using ColourState = Dravon.XUIButtonHelper.FXColourItem.ColourState;

namespace Dravon;

// Which effects a button gets, and the setters that must keep those effects in step.
public sealed partial class XUIButtonHelper
{
    /// <summary>Pale, but still to be read on the grey plate.</summary>
    public static readonly Colour ColorTextDisabled = Colour.FromBytes(205, 212, 217);

    const string PressedBorderSpriteSuffix = " down";
    const string PressedImageSpriteSuffix = " down";
    const string DisabledBorderSprite = "Basic button";
    const float PressedScale = 0.9f;

    static readonly Colour ColorBorderDisabled = Colour.FromBytes(20, 20, 20);
    static readonly ColourState Bright = new(2f);
    static readonly ColourState Dim = new(0.5f);

    readonly List<FXItemBase> fxItemList = [];

    public void Bind(UIButton button, StateType stateType, bool hasMultipleBorders)
    {
        uiButton = button;
        uiBorder = Host.Below<UIBorder>("Border");
        UiImage = Host.Below<UIImage>("Image");
        UiTextBlock = Host.Below<UITextBlock>("TextBlock");
        UiSystemText = Host.Below<UISystemText>("SystemText");
        fxItemList.Clear();

        const UIElement.VisibilityType Visible = UIElement.VisibilityType.Visible;
        AddBFXItem(FXActiveStateItem.Create(
            Host.Below<UIBorder>("Border: Disabled Overlay"), [false, false, true, false]));
        AddBFXItem(FXVisibilityItem.Create(
            Host.Below<UIImage>("Image:Highlight"), [Visible, Visible, UIElement.VisibilityType.Hidden, Visible]));

        AddEffectsOf(stateType, hasMultipleBorders);

        if (UiImage != null && UiImage.Type == UIImage.ImageType.Atlas)
            AddBFXItem(FXAtlasItem.Create(UiImage, UiImage.AtlasSprite + PressedImageSpriteSuffix, disabled: null));
    }

    public void AddBFXItem(FXItemBase? item)
    {
        if (item != null)
            fxItemList.Add(item);
    }

    internal void SetTextColour(Colour colour)
    {
        UiTextBlock.Alive?.FontColour = colour;
        UiSystemText.Alive?.FontColour = colour;
        RefreshColourOf(UiTextBlock);
        RefreshColourOf(UiSystemText);
    }

    internal void RefreshImageColour() => RefreshColourOf(UiImage);

    internal void SetBorderColour(Colour colour)
    {
        uiBorder.Alive?.VertexColour = colour;
        RefreshColourOf(uiBorder);
        ReSkin();
    }

    internal void SetBorderSprite(string sprite)
    {
        if (uiBorder == null)
            return;

        var changed = uiBorder.AtlasSprite != sprite;
        uiBorder.AtlasSprite = sprite;
        if (SetSpriteOf(uiBorder, new(uiBorder.Atlas, sprite)) || changed)
            ReSkin();
    }

    internal void SetImageAtlasSprite(UIAtlas? atlas, string sprite)
    {
        UiImage.Alive?.Atlas = atlas;
        UiImage.Alive?.AtlasSprite = sprite;
        SetSpriteOf(UiImage, new(atlas, sprite));
    }

    internal void SetTweenScaleValues(float pressedScale, float tweenDelay, float tweenTime)
    {
        foreach (var item in fxItemList)
            (item as FXTweenScaleItem)?.SetValues(pressedScale, tweenDelay, tweenTime);

        ReSkin();
    }

    void AddEffectsOf(StateType stateType, bool hasMultipleBorders)
    {
        if (stateType is >= StateType.AnimateBorderColours and <= StateType.AnimateBorderColoursTweenLesserScale)
            AddBorderColours(hasMultipleBorders);

        if (stateType is StateType.AnimateImageBrightness or StateType.AnimateImageBrightnessAndScale)
            AddBFXItem(FXColourItem.Create(UiImage, Bright, Dim));

        if (stateType == StateType.AnimateGraphics)
            AddBorderSprites(hasMultipleBorders);

        if (stateType == StateType.AnimateMultiImageBrightness)
        {
            foreach (var image in Host.AllBelow<UIImage>())
                AddBFXItem(FXColourItem.Create(image, Bright, new(0.4f)));
        }

        AddBFXItem(stateType switch
        {
            StateType.AnimateBorderColours or StateType.AnimateImageBrightness
                or StateType.AnimateMultiImageBrightness or StateType.AnimateSize =>
                FXScaleItem.Create(uiButton, PressedScale),
            StateType.AnimateImageBrightnessAndScale => FXScaleItem.Create(UiImage, PressedScale),
            StateType.AnimateBorderColoursTween => FXTweenScaleItem.Create(uiButton, PressedScale, time: 0.1f),
            StateType.AnimateBorderColoursTweenLesserScale => FXTweenScaleItem.Create(uiButton, 0.95f, time: 0.1f),
            StateType.AnimateSizeTween => FXTweenScaleItem.Create(uiButton, PressedScale, time: 0.15f),
            _ => null,
        });
    }

    void AddBorderSprites(bool hasMultipleBorders)
    {
        foreach (var border in Borders("Border", hasMultipleBorders))
        {
            var pressed = border.AtlasSprite + PressedBorderSpriteSuffix;
            if (border.Type == UIBorder.BorderType.NineSlice)
                AddBFXItem(FXAtlasItem.Create(border, pressed, DisabledBorderSprite));
        }
    }

    void AddBorderColours(bool hasMultipleBorders)
    {
        AddBFXItem(FXColourItem.Create(UiTextBlock, pressed: null, new(ColorTextDisabled)));
        AddBFXItem(FXColourItem.Create(Host.Below<UIBorder>("Border:Glow"), Bright, Dim));
        AddBFXItem(FXColourItem.Create(UiImage, pressed: null, Dim));
        AddBFXItem(FXColourItem.Create(Host.Below<UIImage>("Image2"), pressed: null, Dim));
        foreach (var border in Borders("Border", hasMultipleBorders).Concat(Borders("Border:Dark", hasMultipleBorders)))
            AddBFXItem(FXColourItem.Create(border, Bright, new(ColorBorderDisabled)));
    }

    IEnumerable<UIBorder> Borders(string name, bool all) =>
        Host.AllBelow<UIBorder>().Where(border => border.Host.Name == name).Take(all ? int.MaxValue : 1);

    void RefreshColourOf(UIElement? element)
    {
        foreach (var item in fxItemList)
        {
            if (item.TargetUI == element)
                item.Refresh();
        }
    }

    bool SetSpriteOf(UIElement? element, FXAtlasItem.AtlasState sprite)
    {
        var changed = false;
        foreach (var item in fxItemList)
            changed |= item.TargetUI == element && item is FXAtlasItem atlasItem && atlasItem.SetAllStates(sprite);

        return changed;
    }
}
