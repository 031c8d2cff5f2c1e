namespace Dravon;

// How prizes are shown, in the info panel and among the standings.
public sealed partial class MenuMode_QuestEvent
{
    /// <summary>The ranks of a war that get the same prize.</summary>
    sealed record RankSectionItem(int RankMin, int RankMax, List<FriendlyIDData> Rewards)
    {
        public static List<RankSectionItem> Of(TimedEvent war) =>
        [
            .. war.Rewards.Select((tier, index) => new RankSectionItem(
                index == 0 ? 1 : war.Rewards[index - 1].RewardThreshold + 1, tier.RewardThreshold,
                tier.GetDisplayRewards())),
        ];
    }

    /// <summary>A small card on which rewards take turns, in step with all others of the screen.</summary>
    sealed class RewardCard
    {
        readonly XUIMiniSquadCard miniCard = new();
        List<FriendlyIDData> rewardCards = [];
        int miniCardIndex;

        public RewardCard(SceneObject tile)
        {
            miniCard.Bind(tile);
            miniCard.EnabledPreviewOnClick();
            miniCard.EnabledPreviewOnPressureTouch();
        }

        public FriendlyIDData? Shown { get; private set; }

        /// <param name="first">The one that shows until the next turn.</param>
        public void Populate(List<FriendlyIDData> rewards, Index first)
        {
            rewardCards = rewards;
            miniCard.GetUIElement().Alive?.SetShown(rewards.Count > 0);
            if (rewards.Count > 0)
                Show(rewards[first]);
        }

        /// <summary>
        /// For a card that is earned but not drawn yet: names that take turns would look like members who are all to come.
        /// </summary>
        public void ShowNoExamples()
        {
            if (rewardCards is not [var example, _, ..])
                return;

            var rarity = CardDefinitionManager.Instance.GetRarity(example.CardID, CardRarity.Common);
            Populate([new(rarity, count: "")], first: 0);
        }

        /// <returns>Whether another reward shows now.</returns>
        public bool Update()
        {
            var slot = (int)(Clock.Now / XUIMiniSquadCard.ContentCycleTime) % Math.Max(rewardCards.Count, 1);
            if (slot == miniCardIndex)
                return false;

            Show(rewardCards[miniCardIndex = slot]);
            return true;
        }

        /// <summary>A tick lies on an earned card, and a placeholder's question mark would stick out behind it.</summary>
        public void ShowEarned(bool earned)
        {
            miniCard.SetGreyedOut(earned);
            if (earned)
                miniCard.HideImageText();
        }

        public void CleanUp() => miniCard.CleanUp();

        void Show(FriendlyIDData reward)
        {
            miniCard.Populate(Shown = reward, prestigeLevel: 0, generalStar: 0);
            miniCard.HideNew();
        }
    }

    /// <summary>A band's ranks, up to three amounts of goods, and its cards.</summary>
    sealed class RankRewards
    {
        const int CommoditySlots = 3;

        readonly RewardCard card;

        public RankRewards(SceneObject panel, RankSectionItem band)
        {
            panel.Need<UITextBlock>("TextBlock: Title").Text = TextManager.Msg(
                band.RankMin == band.RankMax ? "QUESTEVENT_Progress_SingleRankReward" : "QUESTEVENT_Progress_RankReward",
                ("<MIN>", MenuMode_Helpers.FormatNumber(band.RankMin)),
                ("<MAX>", MenuMode_Helpers.FormatNumber(band.RankMax)));

            var rewards = band.Rewards.ToLookup(reward => reward.GetCommodityValue(out _, out _));
            for (var slot = 0; slot < CommoditySlots; slot++)
            {
                var (image, text) =
                    (panel.Need<UIImage>($"Image: C{slot + 1}"), panel.Need<UITextBlock>($"TextBlock: C{slot + 1}"));
                var goods = rewards[true].ElementAtOrDefault(slot);
                image.SetShown(goods != null);
                text.SetShown(goods != null);
                if (goods != null && goods.GetCommodityValue(out var commodity, out var amount))
                    (image.AtlasSprite, text.Text) = (commodity, MenuMode_Helpers.FormatNumber(amount));
            }

            card = new(panel.Need("UI Small Squad Card"));
            card.Populate([.. rewards[false]], first: ^1);
        }

        public void Update() => card.Update();

        public void CleanUp() => card.CleanUp();
    }
}
