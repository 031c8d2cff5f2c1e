namespace Dravon;

/// <summary>Finds what the player has gained since the profile's last snapshot.</summary>
public sealed class RewardCardHelper
{
    readonly Dictionary<string, int> spentStringToValue = [];

    public void Prepare() => spentStringToValue.Clear();

    /// <summary>Tells what the caller's own command costs, so that a gain of the same goods is shown whole.</summary>
    /// <param name="commodity">Such as "commodityGold:50".</param>
    public void RecordCommoditySpend(string commodity)
    {
        if (Pairs.TryParse(commodity, out var name, out var amount))
            spentStringToValue[name] = spentStringToValue.GetValueOrDefault(name) + amount;
    }

    /// <param name="additionalFilterIn">Ids that are shown although the tunables would hide them.</param>
    /// <returns>New cards, changed cards, then each commodity with the amount gained as its value.</returns>
    public List<MetaCard> GatherRewards(string[]? additionalFilterIn)
    {
        var profile = ProfileManager.Instance;
        var gains = profile.DeltaCards();
        foreach (var gain in gains)
            gain.Value += spentStringToValue.GetValueOrDefault(gain.FID);

        return
        [
            .. profile.NewCards
                .Concat(profile.ModifiedRewards.Where(card => !card.IsCommodityCard))
                .Concat(gains.Where(gain => gain.Value > 0).SelectMany(NameDoubles))
                .Where(card => MenuMode_Helpers.ShouldShowCard(card, additionalFilterIn)),
        ];
    }

    /// <summary>
    /// Medals that came instead of a member say so, each double on a card of its own, and the rest of the gain on another.
    /// </summary>
    static IEnumerable<MetaCard> NameDoubles(MetaCard gain)
    {
        var (won, left) = (ProfileManager.Instance.VeryRawRewards, gain.Value);
        foreach (var (place, reward) in (won?.FriendlyIDs ?? []).Index())
        {
            if (won!.DoubleAt(place) is not { } member || !Pairs.TryParse(reward, out var goods, out var amount)
                || goods != gain.FID || amount > left)
                continue;

            left -= amount;
            yield return ModalCardRewardDialog.CardItem.InsteadOf(member, new MetaCard(gain) { Value = amount });
        }

        if (left > 0)
            yield return new MetaCard(gain) { Value = left };
    }
}
