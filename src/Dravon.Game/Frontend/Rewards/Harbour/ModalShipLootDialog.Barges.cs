/*
 * Answers questions about barge cards from the profile and the card definitions, and sends the
 * requests that start or finish an unlock. A card counts as locked while its definition names a
 * next level, so the same test guards both requests and the counts. Nothing here touches the
 * dialog's own fields, so callers need no open dialog.
 */
namespace Dravon;

// What can be asked and done about a barge's card, with or without the dialog.
public sealed partial class ModalShipLootDialog
{
    static ProfileManager Profile => ProfileManager.Instance;

    static IEnumerable<MetaCard> BargeCards => Profile.Cards(CardTypes.Misc).Where(UIRewardBarge.IsBargeCard);

    public static MetaCard? GetMiscCardByIID(MetaID? iid) =>
        Profile.FindCard(iid) is { Type: CardTypes.Misc } card ? card : null;

    /// <summary>Whether it is still locked, be its timer running or not.</summary>
    public static bool CanUpgradeMiscCard(MetaCard? card) => !string.IsNullOrEmpty(DefinitionOf(card)?.LevelUpID);

    public static string GetTimeToUpgradeMiscCard(MetaCard? card) =>
        MenuMode_Helpers.FormatTimeShort(TimeSpan.FromSeconds(DefinitionOf(card)?.LevelUpTime ?? 0));

    /// <summary>
    /// Searches the Pvp harbour alone, and by the card's Value rather than its IID. The result is
    /// null if that harbour is not there.
    /// </summary>
    public static UIRewardBarge? GetRewardBargeFromCard(MetaCard? card) => card == null
        ? null
        : LevelBuilder.Instance.GetHarbourController(HarbourController.HarbourID.Pvp).Alive?.GetRewardBarge(card.Value);

    /// <summary>Of the barges that lie in the harbour or are sailing in.</summary>
    public static void GetMiscBargeCardCounts(out int total, out int unlocking, out int unlocked)
    {
        // Kept as a list so that the three counts speak of the same barges and the harbour is
        // searched once per card.
        List<MetaCard> moored =
            [.. BargeCards.Where(card => GetRewardBargeFromCard(card).Alive?.IsInteractable() == true)];
        total = moored.Count;
        unlocking = moored.Count(card => card.UnderConstruction());
        unlocked = moored.Count(card => !CanUpgradeMiscCard(card));
    }

    public static MetaCard? GetUpgradingMiscBargeCard() => BargeCards.FirstOrDefault(card => card.UnderConstruction());

    /// <summary>The rarest members aboard, and how many there are of them; 0 twice without any.</summary>
    public static void GetBestRewardRarity(MetaCard? card, out int bestRarity, out int bestRarityCount)
    {
        (bestRarity, bestRarityCount) = (0, 0);
        foreach (var entry in card?.Rewards ?? [])
        {
            if (CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(Pairs.Name(entry))
                is not { Rarity.Length: > 0 } member || member.RarityInt < bestRarity)
                continue;

            var count = Pairs.TryParse(entry, out _, out var quantity) ? Math.Max(1, quantity) : 1;
            // The old best must still be in place here, as it decides between adding and starting
            // over. Rarity 2 three times, then 4 once, then 4 twice gives counts of 3, 1 and 3.
            bestRarityCount = count + (member.RarityInt == bestRarity ? bestRarityCount : 0);
            bestRarity = member.RarityInt;
        }
    }

    /// <summary>
    /// The check for the wait dialog sits here and not in BeginUnlock, which the prompt's handler
    /// calls right after asking for another barge to be finished.
    /// </summary>
    public static void Upgrade(MetaCard? card, bool immediate)
    {
        if (!UIHelper.WaitDialogIsActive())
            BeginUnlock(card, immediate);
    }

    /// <param name="autoClaim">Empties the barge as soon as it is open.</param>
    public static void FinishNow(MetaCard? card, bool autoClaim)
    {
        if (!CanUpgradeMiscCard(card) || UIHelper.WaitDialogIsActive())
            return;

        MenuMode_Helpers.AskServer(done => Profile.RequestFinishLevelUp(card!.IID, done), () =>
        {
            // The barge is looked up after the answer, since it may have gone in the meantime.
            if (autoClaim)
                GetRewardBargeFromCard(card).Alive?.ClaimReward();
        });
    }

    static void BeginUnlock(MetaCard? card, bool immediate)
    {
        if (!CanUpgradeMiscCard(card))
            return;

        Audio.Post("Hud/Barge_Begin_Unlock");
        MenuMode_Helpers.AskServer(done => Profile.RequestLevelUp(card!.IID, 1, immediate, done));
    }

    static MiscCardDefinition? DefinitionOf(MetaCard? card) =>
        CardDefinitionManager.Instance.CardDefinition<MiscCardDefinition>(card?.FID);
}
