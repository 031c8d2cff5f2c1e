namespace Dravon;

public sealed partial class ModalCardRewardDialog
{
    /// <summary>One card to reveal.</summary>
    /// <param name="OldCount">A member's level before this reward, 0 for a new one; -1 for other cards.</param>
    /// <param name="NewCount">A member's level after it; -1 for other cards.</param>
    public sealed record CardItem(MetaCard Card, int OldCount, int NewCount, bool ShowRarityAnim)
    {
        public CardRarity Rarity { get; } = Definitions.GetRarity(Card.FID, CardRarity.Common);

        static CardDefinitionManager Definitions => CardDefinitionManager.Instance;

        static List<MetaCard> OldCards => ProfileManager.Instance.OldCards;

        /// <summary>From cards as the profile holds them after the reply. New members are marked as new.</summary>
        public static List<CardItem> Build(List<MetaCard>? cards) => cards?.ConvertAll(card =>
        {
            if (!IsMember(card.FID))
                return OfGoods(card);

            var before = OldCards.Find(old => old.IID == card.IID);
            if (before == null)
                NotifyIcon_Squad.AddNewCard(card);

            var oldLevel = before == null ? 0 : SquadCardDefinition.GetLevel(before);
            return new CardItem(card, oldLevel, SquadCardDefinition.GetLevel(card), ShowRarityAnim: true);
        }) ?? [];

        /// <summary>From the ids of a reply, whose levels the profile's members have already.</summary>
        public static List<CardItem> Build(MetaVeryRawRewards? won)
        {
            var rewards = Array.ConvertAll(won?.FriendlyIDs ?? [], Count);

            // The levels that each member has yet to be shown gaining.
            var toCome = rewards.AggregateBy(reward => FriendlyIDs.Base(reward.Key), 0, (sum, one) => sum + one.Count)
                .ToDictionary();

            List<CardItem> items = [];
            foreach (var (place, (key, count)) in rewards.Index())
            {
                if (!IsMember(key))
                {
                    if (MenuMode_Helpers.ShouldShowCard(key) && Definitions.DummyCardFromFriendlyID(key) is { } goods)
                        items.Add(OfGoods(InsteadOf(won!.DoubleAt(place), goods)));
                }
                else if (key.Split('_') is [var prefix, _, _]
                    && Array.Find(ProfileManager.Instance.SquadCards, card => card.FID.HasPrefix(prefix)) is { } owned)
                {
                    var oldLevel = SquadCardDefinition.GetLevel(owned) - toCome[prefix];
                    toCome[prefix] -= count;
                    items.Add(new(owned, oldLevel, oldLevel + count, ShowRarityAnim: true));
                    if (!OldCards.Exists(old => old.FID.HasPrefix(prefix)))
                        NotifyIcon_Squad.AddNewCard(owned);
                }
            }

            return items;
        }

        /// <summary>Marks medals that came instead of a member, who is named on their card.</summary>
        public static MetaCard InsteadOf(string? member, MetaCard medals)
        {
            medals.AssignedFIDs = member == null ? null : [member];
            return medals;
        }

        /// <summary>The number after a member's id says how many more of them came.</summary>
        static (string Key, int Count) Count(string raw) =>
            Pairs.Name(raw) is var id && IsMember(id) ? (id, Pairs.Number(raw) + 1) : (raw, 1);

        static bool IsMember(string id) => Definitions.CardDefinition<SquadCardDefinition>(id) != null;

        static CardItem OfGoods(MetaCard card) =>
            new(card, -1, -1, card.FID.HasPrefix("commodityTicket") || card.FID.HasPrefix(Commodities.Gem));
    }
}
