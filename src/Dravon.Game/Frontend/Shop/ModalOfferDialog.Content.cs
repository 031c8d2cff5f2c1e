/*
 * Builds the visible content of an offer and takes it down again. LoadAssets clears what was
 * there, fills the texts, adds a panel for each item and then starts LoadAssets_Async, which puts
 * remote pictures on the elements. offerUID and contentFriendlyID must be set before that. Skin
 * and ReleaseAssets belong together: the first lends an element its own material, the second gives
 * the old one back. ScrollList moves through the finished panels.
 */
using static Dravon.OfferContentManager;

namespace Dravon;

// The offer's texts, pictures and list of items.
public sealed partial class ModalOfferDialog
{
    const string PanelItemText = "OfferItemText", PanelItemHeading = "OfferItemHeading";
    const string PanelImageMain = "PanelMainImage";
    const string BonusText = "????????";
    const float SecondsAtTop = 3, SecondsPerPanel = 1;

    readonly List<XUIMiniSquadCard> listCards = [];

    /// <summary>For each element that was given a copy of its material: what puts the original back.</summary>
    readonly List<Action> skins = [];

    double timeToScroll;
    int viewingPanelIndex;

    /// <summary>
    /// The element is kept once found, and looked up again when the kept one is no longer alive.
    /// </summary>
    UIStackPanel? List => field = field.Alive ?? Host.Below<UIStackPanel>("StackPanel:ListItems");

    /// <param name="del">Gets true if a picture could not be loaded.</param>
    public void LoadAssets(Action<bool> del)
    {
        // Without this a second load would add its panels below the old ones and copy materials
        // that are copies already.
        ReleaseAssets();
        if (OfferContentManager.Instance.GetOfferContentByFriendlyID(contentFriendlyID) is { } content)
        {
            FillTexts(content);
            foreach (var item in List == null ? [] : Offers.OfferItemsDisplay(offerUID))
                AddPanel(item, content.GetPanelItemMapping(item));
        }

        // Not on the dialog, which is still switched off.
        OfferContentManager.Instance.Run(LoadAssets_Async(del));
    }

    /// <summary>Each text is looked up by the name of its element.</summary>
    void FillTexts(OfferContent content)
    {
        var gems = $"{Offers.OfferGems(offerUID)}";
        var price = IAPManager.Instance.Item(Offers.OfferIAP(offerUID))?.LocalizedPriceString ?? "";
        timedOfferTextBlock = null;
        foreach (var block in Host.AllBelow<UITextBlock>())
        {
            block.Text = TextManager.Msg(
                content.GetTextKey(block.Name),
                ("<OFFER_IAP_GEMS>", gems), ("<OFFER_BONUS_GEMS>", BonusText), ("<OFFER_IAP_PRICE>", price));
            // No value is given for this gap above, so it is still in the text. The block is
            // remembered for the time left; if several have the gap, the last one is kept.
            if (block.Text.Contains("<OFFERTIME>"))
                timedOfferTextBlock = block;
        }

        foreach (var text in Host.AllBelow<UISystemText>())
        {
            text.Text = TextManager.Msg(
                content.GetTextKey(text.Name),
                ("<OFFER_IAP_PRICE>", price), ("<OFFER_IAP_GOLD>", gems), ("<OFFER_BONUS_GOLD>", BonusText));
        }
    }

    void AddPanel(string item, Dictionary<string, string> mapping)
    {
        var panel = MenuController.Instance.UiPrefabs!.PrefabOfferItemPanel!.Copy(List!.Host);
        List.AddChild(panel.Get<UIElement>()); // a list that is switched off does not find it, and would not release it
        var card = new XUIMiniSquadCard();
        card.Bind(panel.Need("UI Small Squad Card"));
        card.EnabledPreviewOnClick();
        // An item is either an encoded custom card or a plain friendly ID.
        var reward = FriendlyIDData.DecodeCustomCard(item, out var custom) ? custom : new FriendlyIDData(item);
        card.Populate(reward, 0, generalStar: 0);
        listCards.Add(card);

        foreach (var key in (string[])[PanelItemHeading, PanelItemText])
        {
            var block = panel.Need<UITextBlock>($"TextBlock:{key}");
            block.SetDrawn(mapping.TryGetValue(key, out var text));
            block.Text = TextManager.Msg(text);
        }

        // For a squad card this replaces the text from the mapping, though the mapping still
        // decides whether the block is drawn.
        if (SquadCardDefinition.GetCurrentSquadDef(reward.CardID) != null)
            panel.Need<UITextBlock>($"TextBlock:{PanelItemText}").Text = XUIFullScreenCard.DoubleOf(reward.CardID);

        var image = panel.Need<UIImage>($"Image:{PanelImageMain}");
        // Parts that are whole numbers are left out, so "Wood:500" and "Wood:900" both ask for the
        // picture of "Wood".
        var withoutCounts = item.Split(':').Where(part => !int.TryParse(part, out _));

        // Of a member one wants to see the card, of goods how many they are.
        var pictured = mapping.ContainsKey(PanelImageMain)
            && CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(reward.CardID) == null;
        image.SetDrawn(pictured);
        // Picture and card share the panel, and just one of them is drawn.
        card.GetUIElement()!.SetDrawn(!pictured);
        image.Get<RemoteUIContentRef>()!.ContentID = PanelImageMain + string.Join(':', withoutCounts);
    }

    Steps LoadAssets_Async(Action<bool> del)
    {
        // Grouped by element, so that one with several pictures gets a single copy of its material
        // for all of them. The panels must exist by now, as their pictures are found here too. The
        // list is fixed before the loop, which waits between its turns.
        var pictures = Host.AllBelow<RemoteUIContentRef>()
            .Where(picture => OfferContentManager.Instance.ValidateContentID(contentFriendlyID, picture.ContentID))
            .GroupBy(picture => picture.Host);
        foreach (var element in pictures.ToList())
        {
            if (Skin(element.Key).Alive is not { } material)
                continue;

            foreach (var picture in element)
            {
                var (id, failed) = (CreateContentID(contentFriendlyID, picture.ContentID), false);
                yield return Wait.For(RemoteContentManager.Instance.LoadRemoteTexture_Async(id, error => failed = error));
                // The copy may have been destroyed by ReleaseAssets during the wait, which counts
                // as a failure too. One failure takes down all skins and panels, and the caller is
                // told once.
                if (failed || material == null)
                {
                    ReleaseAssets();
                    del(true);
                    yield break;
                }

                material.Set(picture.ContentTarget, RemoteContentManager.Instance.GetRemoteTexture(id));
            }
        }

        del(false);
    }

    /// <returns>The element's own copy of its material; null if it has none.</returns>
    Material? Skin(SceneObject element)
    {
        var (image, border) = (element.Get<UIImage>(), element.Get<UIBorder>());
        if ((image != null ? image.ImageMaterial : border.Alive?.ImageMaterial).Alive is not { } original)
            return null;

        // A texture set on the original would show on whatever else wears it, so the element gets
        // a copy.
        var copy = new Material(original) { Name = $"{original.Name}_{Rand.Random32()}" };
        border.Alive?.BatchingGroup = -1;
        Wear(copy);
        // The original goes back on before the copy is destroyed, so that the element is not left
        // with a dead material.
        skins.Add(() =>
        {
            Wear(original);
            Destroy(copy);
        });
        return copy;

        void Wear(Material material)
        {
            image.Alive?.ImageMaterial = material;
            border.Alive?.ImageMaterial = material;
        }
    }

    void ReleaseAssets()
    {
        skins.ForEach(static takeOff => takeOff());
        skins.Clear();
        listCards.ForEach(static card => card.CleanUp());
        listCards.Clear();
        List.Alive?.DestroyChildElements();
    }

    /// <summary>Goes through the items by itself, until the player first touches the screen.</summary>
    void ScrollList()
    {
        // No later time reaches infinity, so the test below then stops the scrolling from this
        // frame on.
        if (InputManager.TouchBegan(0))
            timeToScroll = double.PositiveInfinity;
        if (Clock.Real < timeToScroll || listCards.Count == 0)
            return;

        // The first panel's height serves as the step for all, which takes them to be equally
        // high.
        var height = List!.Transform.Child(0).Get<UIElement>()!.RenderSize.Height;
        Host.Below<UIScrollViewer>("ScrollViewer").Alive
            ?.SetTargetPosition(new(0, -height * viewingPanelIndex, 0), immediate: false);
        timeToScroll = Clock.Real + (viewingPanelIndex == 0 ? SecondsAtTop : SecondsPerPanel);
        // The round ends one panel before the last. With 5 panels the index runs 0, 1, 2, 3 and
        // back to 0, resting three seconds at the top and one at each other stop. With one or two
        // panels it stays at 0.
        viewingPanelIndex = viewingPanelIndex + 2 < listCards.Count ? viewingPanelIndex + 1 : 0;
    }
}
