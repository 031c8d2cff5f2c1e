/*
 * Fills the numbered panels with offers of experience, some for a price and one for watching a
 * clip. Populate sorts the offers and fixes their order in places; OnCardsChanged computes them
 * anew but looks them up by that order, so amounts and prices can change while positions don't. A
 * click goes from the panel to OnPurchaseXP, which tells the clip from a purchase by its ID.
 */
namespace Dravon;

public sealed partial class MenuMode_Options
{
    public sealed partial class PageProfile
    {
        /// <summary>Experience for gems, or for watching a clip.</summary>
        sealed class Section_XP(SceneObject root, XUIButtonSet buttons) : SectionBase
        {
            /// <summary>
            /// Takes the place of a purchase ID for the clip. It has to differ from all real ones,
            /// since OnCardsChanged builds a dictionary that throws on a duplicate key.
            /// </summary>
            const string AdBased = "__adBased";

            readonly PurchasePanel[] purchasePanels =
                [.. Numbered(root, "Grid: XP").Select(panel => new PurchasePanel(panel, buttons))];

            /// <summary>
            /// The purchase IDs in the order of the panels, largest amount first. It changes in
            /// Populate alone.
            /// </summary>
            string[] places = [];

            public override void Populate()
            {
                places = [.. Offers().OrderByDescending(offer => offer.Amount).Select(offer => offer.PurchaseUID)];
                OnCardsChanged();
            }

            /// <summary>
            /// Offers grow with the captain's level, but keep their places while the player looks: who clicks the free one
            /// again must not pay.
            /// </summary>
            public override void OnCardsChanged()
            {
                // A place whose offer has gone gives null, and its panel hides without the others
                // moving up. An offer that is new since Populate has no place and waits for the
                // next one.
                var offers = Offers().ToDictionary(offer => offer.PurchaseUID);
                foreach (var (index, panel) in purchasePanels.Index())
                    panel.Show(offers.GetValueOrDefault(places.ElementAtOrDefault(index) ?? ""));
            }

            static IEnumerable<ItemData> Offers()
            {
                foreach (var id in Tunables.PlayerXPPurchaseItems)
                {
                    // Just the first of an item's goods is looked at. Unknown items, and those
                    // whose first goods aren't experience, are skipped.
                    if (MetaPurchaseManager.Instance.GetPurchaseItem(id)?.For(Profile.Rules) is { Items: [var goods, ..] } item
                        && ExperienceIn(goods) is { } amount)
                        yield return new(id, item.CardIcon, amount, item.Price);
                }

                // The clip is offered when exactly one reward is set, it is experience, and video
                // ads are enabled.
                if (Tunables.AdvertXPReward is [var reward] && MenuController.Instance.VideoAdEnabled()
                    && ExperienceIn(reward) is { } free)
                    yield return new(AdBased, "XP_Free", free, XUIPurchaseButton.Clip);
            }

            /// <summary>
            /// Expects two parts around one colon, Commodities.XP and a whole number. A second part
            /// of "250" gives 250; another commodity, a third part or a text that is no number
            /// gives null.
            /// </summary>
            static int? ExperienceIn(string goods) =>
                goods.Split(':') is [Commodities.XP, var text] && int.TryParse(text, out var amount) ? amount : null;

            static void OnPurchaseXP(string purchaseUID)
            {
                if (purchaseUID == AdBased)
                    MenuMode_Helpers.PlayClipFor(MenuMode_Helpers.AdZoneIDXP, Profile.RequestFreeXP);
                else
                    MenuMode_Helpers.AskServer(done => Profile.RequestPurchaseItem(purchaseUID, done));
            }

            sealed record ItemData(string PurchaseUID, string IconSprite, int Amount, CommodityAmount Price);

            sealed class PurchasePanel
            {
                readonly SceneObject root;
                readonly XUIPurchaseButton buttonPurchase = new() { AsksSooner = true };
                /// <summary>
                /// What the panel shows now, or null while it is hidden.
                /// </summary>
                ItemData? offer;

                public PurchasePanel(SceneObject root, XUIButtonSet buttons)
                {
                    this.root = root;
                    buttonPurchase.BindOffer(root, buttons, OnClickPurchase);
                }

                /// <param name="item">Null hides the panel.</param>
                public void Show(ItemData? item)
                {
                    offer = item;
                    root.Get<UIElement>()!.SetShown(offer != null);
                    if (offer == null)
                        return;

                    root.Need<UIImage>("Image: Icon").AtlasSprite = offer.IconSprite;
                    root.Need<UITextBlock>("TextBlock: Prompt").Text =
                        TextManager.Msg(
                            "OPTIONS_Profile_XP_Desc", ("<VALUE>", MenuMode_Helpers.FormatNumber(offer.Amount)));
                    buttonPurchase.PopulateForCommodity(offer.Price);
                }

                /// <summary>
                /// The button is bound once, so the offer is read at the click and is the one last
                /// shown. This relies on a hidden panel not being clicked.
                /// </summary>
                void OnClickPurchase(UIControl control) => OnPurchaseXP(offer!.PurchaseUID);
            }
        }
    }
}
