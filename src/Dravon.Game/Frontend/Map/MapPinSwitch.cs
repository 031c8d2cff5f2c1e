namespace Dravon;

/// <summary>The switch for the pins over the buildings on a route. It stays as the player left it.</summary>
public sealed class MapPinSwitch
{
    static readonly Colour ColorMapPinTooltipInactive = Colour.FromBytes(190, 204, 214);

    readonly SceneObject root;
    readonly string preferenceKey;

    public MapPinSwitch(UIElement element, XUIButtonSet buttons, string preferenceKey)
    {
        (root, this.preferenceKey) = (element.Host, preferenceKey);
        buttons.Bind(root, "Button: MapPinToggle", OnReleaseMapPinToggle, XUIButton.StateType.AnimateImageBrightness);
        buttons.Bind(root, "Button: MapPinTooltip", OnReleaseMapPinTooltip, XUIButton.StateType.AnimateSize);
    }

    public bool MapPinsVisible { get; private set; }

    /// <summary>Sets the switch, and leaves the island alone.</summary>
    public void ShowAsLeft()
    {
        MapPinsVisible = PlayerPrefsHelper.ReadBool(preferenceKey);
        root.Need<UIImage>("Image: MapPinToggle").AtlasSprite = MapPinsVisible ? "Icon_FavOn" : "Icon_FavOff";
        root.Need<UIImage>("Image: MapPinTooltip").VertexColour = MapPinsVisible ? Colour.White : ColorMapPinTooltipInactive;
    }

    /// <summary>Makes the pins anew, if they are to show.</summary>
    public void RenewPins()
    {
        if (MapPinsVisible)
            LevelBuilder.Instance.CreateMapPins();
    }

    void OnReleaseMapPinToggle(UIControl control)
    {
        PlayerPrefsHelper.WriteBool(preferenceKey, !MapPinsVisible);
        ShowAsLeft();
        LevelBuilder.Instance.RemoveMapPins();
        RenewPins();
    }

    void OnReleaseMapPinTooltip(UIControl control) => ModalToolTipDialog.ShowTip(
        control, TextManager.Msg(MapPinsVisible ? "TOOLTIP_MapPins_Active" : "TOOLTIP_MapPins_Inactive"));
}
