/*
 * Turns a sale into the texts, colour, prices and counts that the shop shows. Message keys are
 * built from the sale's FriendlyID, while whatever depends on a button goes through Purchase,
 * which looks up the item behind that index. A button without a purchase adds no members to the
 * body text and counts as zero pulls.
 */
namespace Dravon;

/// <summary>A sale of card packs as the shop shows it. An index is that of one of its buttons.</summary>
public static class CardEventItemExtensions
{
    extension(CardEventItem sale)
    {
        public string HeadingText => TextManager.Msg(sale.HeadingTextRaw);

        public string HeadingSubText => TextManager.Msg(sale.HeadingSubTextRaw);

        /// <summary>What the packs hold, and of how many members the player has how many, and what doubles bring.</summary>
        public string BodyText
        {
            get
            {
                var text = TextManager.Msg($"CARDEVENT_BODY_{sale.FriendlyID}");
                // Takes the pack named by the first item of each button's purchase. Distinct
                // counts a shared member once: packs with A, B and B, C give three members, and a
                // player who has only B owns 1 of 3.
                var members = Enumerable.Range(0, sale.GetCount())
                    .Select(index => MetaGachaManager.FindGachaItem(Purchase(sale, index)?.Items[0] ?? ""))
                    .SelectMany(pack => pack?.Rewards ?? [])
                    .Distinct()
                    .ToList();
                // Leaves early with the plain text, which also keeps Min below from running on an
                // empty list.
                if (members.Count == 0)
                    return text;

                var rules = ProfileManager.Instance.Rules;
                var owned = members.Count(member => SquadCardDefinition.GetOwnedCard(member, rules) != null);
                // The smallest amount among the members, so the text promises no more than any
                // double brings.
                var leastMedals = members.Min(member =>
                    DoubleRule.Medals(rules.Definitions.CardDefinition<SquadCardDefinition>(member)!, rules).Amount);
                return TextManager.Msg(
                    "GACHA_Panel_Owned",
                    ("<TEXT>", text), ("<OWNED>", owned), ("<ALL>", members.Count),
                    ("<MEDALS>", MenuMode_Helpers.FormatNumber(leastMedals)));
            }
        }

        public Colour GetBackgroundColour(Colour fallback) =>
            MenuMode_Helpers.ConvertHexToColour(sale.BackgroundColour, fallback);

        public CommodityAmount Price(int index) => Purchase(sale, index)?.Price ?? CommodityAmount.Free;

        public int NumCardPulls(int index) => Purchase(sale, index)?.Items.Length ?? 0;

        public string PurchaseSubText(int index) => TextManager.Msg($"CARDEVENT_BUYSUBTEXT_{sale.FriendlyID}_{index}");

        /// <summary>The sale's own text, or else how many cards the button brings.</summary>
        public string PurchaseCountText(int index)
        {
            // For a sale "spring" and index 1 the key is CARDEVENT_BUYCOUNTTEXT_spring_1.
            var ownKey = $"CARDEVENT_BUYCOUNTTEXT_{sale.FriendlyID}_{index}";
            if (TextManager.GetHasMessage(ownKey))
                return TextManager.Msg(ownKey);

            // Zero and one pull both take the singular text; the plural starts at two.
            var pulls = sale.NumCardPulls(index);
            return TextManager.Msg(
                pulls < 2 ? "GACHA_Panel_CountPrompt_Single" : "GACHA_Panel_CountPrompt_Plural",
                ("<VALUE>", MenuMode_Helpers.FormatNumber(pulls)));
        }
    }

    static PurchaseItem? Purchase(CardEventItem sale, int index) =>
        MetaPurchaseManager.Instance.GetPurchaseItem(sale.PurchaseUID(index));
}
