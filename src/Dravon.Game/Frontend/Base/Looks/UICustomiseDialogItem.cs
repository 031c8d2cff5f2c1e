/*
 * Fills one row with a name, a picture and the buttons to use, try or buy the look. PopulateTheme
 * and PopulateWeather look up the texts and the state, and Bind turns these into buttons. Each
 * choice goes to the dialog's ExitAction: the id twice to use the look, or the id and an empty
 * change to try it. A purchase ends in the same call as using it.
 */
using ExitAction = Dravon.UICustomiseIslandDialog.ExitAction;

namespace Dravon;

/// <summary>The row of one theme or weather.</summary>
public sealed class UICustomiseDialogItem : Script
{
    const string PurchaseContext = "attribute";

    public UIButton UiButtonEquip = null!, UiButtonPurchaseEquip = null!, UiButtonTest = null!;
    public UITextBlock UiTextBlockName = null!;
    public UIImage UiImageTheme = null!;

    readonly XUIButtonSet buttons = new();
    readonly XUIPurchaseButton xuiButtonPurchaseEquip = new();

    static IslandCards EditedIsland => MapEditorManager.Instance.EditorIslandCards(refresh: true)!;

    static string EditedLayout => MapEditorManager.Instance.ActiveEditLayout;

    public void PopulateTheme(string attribFID, ExitAction chosen)
    {
        var key = ThemeManager.ThemeKeyFromAttribute(attribFID);
        (UiTextBlockName.Text, UiImageTheme.AtlasSprite) = (TextManager.Msg($"THEME_Name_{key}"), $"Theme{key}");
        // What is on the screen and what is set on the edited layout are asked for separately,
        // since a theme being tried is shown without being set.
        Bind(
            attribFID, chosen, ThemeManager.ThemeAttributeHeld(attribFID),
            shown: ThemeManager.Instance.CurrentTheme() == key,
            onLayout: IslandManager.Instance.LayoutTheme(EditedIsland, EditedLayout) == key);
    }

    public void PopulateWeather(string attribFID, ExitAction chosen)
    {
        // The name comes from the type but the picture from the key, so weathers of one type share
        // a name.
        var (key, type) = (ThemeManager.WeatherKeyFromAttribute(attribFID), ThemeManager.WeatherTypeFromAttribute(attribFID));
        (UiTextBlockName.Text, UiImageTheme.AtlasSprite) = (TextManager.Msg($"WEATHER_Name_{type}"), $"Weather{key}");
        Bind(
            attribFID, chosen, ThemeManager.WeatherAttributeHeld(attribFID),
            shown: ThemeManager.Instance.SelectedWeatherKey() == key,
            onLayout: IslandManager.Instance.LayoutWeather(EditedIsland, EditedLayout) == key);
    }

    static void Purchase(PurchaseItem? item, string attribFID, ExitAction chosen)
    {
        if (item == null)
            return;

        MenuMode_Helpers.AskServer(done => ProfileManager.Instance.RequestPurchaseItem(item.Id, done), () =>
        {
            // The look is used only if its card has really arrived in the profile.
            if (ProfileManager.Instance.HasCard(attribFID))
                chosen(attribFID, attribFID);
        });
    }

    void Bind(string attribFID, ExitAction chosen, bool held, bool shown, bool onLayout)
    {
        const XUIButton.StateType Look = XUIButton.StateType.AnimateBorderColours;
        var items = MetaPurchaseManager.Instance.GetPurchaseItemsByCardIDAndContext(attribFID, PurchaseContext);
        // Only a single offer counts. None or several give null, for which Purchase does nothing.
        var item = items is [var only] ? only : null;

        UiButtonEquip.SetShown(held);
        UiButtonPurchaseEquip.SetShown(!held);
        // Disabled only if the look is both shown and set. A held look that is merely being tried
        // can still be used, and so can the layout's own while another is shown.
        buttons.Add(new XUIButton(UiButtonEquip, _ => chosen(attribFID, attribFID), Look)).EnableButton(!(shown && onLayout));
        buttons.Add(new XUIButton(UiButtonTest, _ => chosen(attribFID, ""), Look)).EnableButton(!shown);
        xuiButtonPurchaseEquip.Bind(UiButtonPurchaseEquip, _ => Purchase(item, attribFID, chosen));
        xuiButtonPurchaseEquip.PopulateForCommodity(item?.Price ?? CommodityAmount.Free, TextManager.Msg("LAYOUT_Unlock"));
        buttons.Add(xuiButtonPurchaseEquip.GetButton());
        // Comes after the last Add, so that the whole set gets its handlers.
        buttons.InstallEventHandlers();

        Host.Name = $"Look:{FriendlyIDs.WithoutLevel(attribFID)}";
    }
}
