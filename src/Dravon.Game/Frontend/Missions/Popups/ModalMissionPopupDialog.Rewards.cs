namespace Dravon;

public abstract partial class ModalMissionPopupDialog
{
    /// <summary>
    /// The goods that lie on an island's best route, the medals that its guards leave, and the cards that a win may
    /// bring.
    /// </summary>
    protected sealed class UIRewardSection
    {
        const int ResourceSlots = 3, CardSlots = 5;
        const float RewardCardSize = 98;

        readonly SceneObject root;
        readonly (UIGrid Slot, XUIMiniSquadCard Card)[] cards;
        List<CommodityAmount> resources = [];

        public UIRewardSection(SceneObject dialog)
        {
            root = dialog;
            cards = [.. Enumerable.Range(0, CardSlots)
                .Select(slot => (root.Need<UIGrid>($"RewardGrid: {slot}"), new XUIMiniSquadCard()))];
            foreach (var (slot, card) in cards)
            {
                card.CreateAndBind();
                card.SetSizeFromWidth(RewardCardSize);
                slot.AddChild(card.GetUIElement());
            }
        }

        public void Populate(MetaMissionData mission, int viewStage, bool showResources, bool showCards)
        {
            var island = showResources ? new IslandCards(mission, viewStage, assetLOD: 1) : null;
            resources = island?.MaxPathRewards() ?? [];
            RepopulateForResourceBoost();
            var medals = Array.FindAll(Commodities.Medals, medal => island?.MostMedals(medal) > 0);
            root.Need<UIStackPanel>("StackPanel: Medals").SetShown(medals.Length > 0);
            foreach (var medal in Commodities.Medals)
                root.Need<UIImage>(medal).SetShown(medals.Contains(medal));

            var prize =
                mission.Stages[viewStage].Rewards(Profile.GetMissionStatOrBlank(mission.Hash))?.FirstOrDefault();
            PopulateCards(showCards && prize != null ? mission.CardsOfPrize(prize) : []);
        }

        public void RepopulateForResourceBoost()
        {
            root.Need<UIGrid>("Grid: Stats").SetShown(resources.Count > 0);
            for (var index = 0; index < ResourceSlots; index++)
            {
                var slot = root.Need<UIElement>($"Grid: Resource {index}");
                slot.SetShown(index < resources.Count);
                if (index >= resources.Count)
                    continue;

                var (commodity, amount) = resources[index];
                slot.Host.Need<UIImage>("Image").AtlasSprite = commodity;
                slot.Host.Need<UITextBlock>("TextBlock").Text = AmountText(amount, MissionManager.BoostedLoot(amount));
            }
        }

        public void CleanUp() => Array.ForEach(cards, entry => entry.Card.CleanUp());

        static string AmountText(int plain, int boosted) => boosted == plain
            ? MenuMode_Helpers.FormatNumber(plain)
            : TextManager.Msg(
                "BOOSTERSSTATS_ValuePositiveBuff",
                ("<VALUE>", MenuMode_Helpers.FormatNumber(boosted)),
                ("<DELTA>", MenuMode_Helpers.FormatNumber(boosted - plain)));

        void PopulateCards(List<FriendlyIDData> rewards)
        {
            root.Need<UIGrid>("Grid: ChanceToWin").SetShown(rewards.Count > 0);
            var guaranteed = rewards.Take(CardSlots).All(reward => reward.IsGuaranteed);
            root.Need<UITextBlock>("TextBlock: Rewards").Text = guaranteed || rewards.Count == 1
                ? PrizeHeading(guaranteed)
                : TextManager.Msg("MISSIONPOPUP_OneOfRewards");
            foreach (var (index, (slot, card)) in cards.Index())
            {
                slot.SetShown(index < rewards.Count);
                if (index < rewards.Count)
                    ShowReward(card, rewards[index]);
            }
        }
    }

    protected static string PrizeHeading(bool isGuaranteed) =>
        TextManager.Msg(isGuaranteed ? "MISSIONPOPUP_SpecialRewards" : "MISSIONPOPUP_GachaRewards");

    /// <summary>A tap shows the card large.</summary>
    protected static void ShowReward(XUIMiniSquadCard card, FriendlyIDData? reward)
    {
        card.GetUIElement()!.SetDrawn(reward != null);
        if (reward == null)
            return;

        card.Populate(reward, showRank: true, showATK: false);
        card.HideNew();
        card.EnabledPreviewOnClick();
        card.EnabledPreviewOnPressureTouch();
    }
}
