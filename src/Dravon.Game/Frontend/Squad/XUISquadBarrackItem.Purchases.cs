/*
 * Offers the player up to two purchases for a barrack, the next level and the next golden seat, in
 * one dialog. OnClickLevelUp builds the offers, and the Describe methods fill their panels. Buying
 * either goes through Purchase, which has the draft save its seats before the request, then reads
 * the barrack anew, repaints it and celebrates if something has changed.
 */
using PurchaseItem = Dravon.ModalPurchaseListDialog.PurchaseItem;

namespace Dravon;

// The next level, which takes higher ranks, and the next golden seat.
public sealed partial class XUISquadBarrackItem
{
    const float DialogClosingSeconds = 0.25f;

    /// <summary>
    /// Also false while there is no barrack definition, since a null does not match the pattern.
    /// </summary>
    bool HasNextLevel => barrackCardDef is { LevelUpID.Length: > 0, LevelUpCost.Length: > 0 };

    static BarrackCardDefinition? Definition(string? friendlyID) =>
        CardDefinitionManager.Instance.CardDefinition<BarrackCardDefinition>(friendlyID);

    /// <summary>Rounded before it is cut off, or a factor of 1.15 would read 14.</summary>
    static string Percent(float factor) => MenuMode_Helpers.FormatNumber((int)MathF.Round((factor - 1) * 100, 3));

    bool GetCanLevelUp() => draft != null && (HasNextLevel || draft.GoldSquares < Positions);

    void OnClickLevelUp()
    {
        if (draft == null)
            return;

        var (templates, barrack) = (MenuControllerAssets.Instance.UiPrefabs, barrackCard!.IID);
        List<PurchaseItem> offers = [];
        if (HasNextLevel)
        {
            offers.Add(new()
            {
                PurchaseUID = "levelUp",
                GoPanel = templates.PrefabPurchasePanel_BarrackLevelUp,
                Price = barrackCardDef.LevelUpCost[0],
                PurchaseButtonText = TextManager.Msg("SQUAD_Builder_PurchaseLevelUp_ButtonText"),
                OnPopulate = DescribeLevelUp,
                OnPurchase = _ => Purchase(
                    done => Profile.RequestLevelUp(barrack, 1, immediate: false, done),
                    () => goPanel.Need<UIElement>("Grid: Max Rank").StampRank(DialogClosingSeconds)),
            });
        }

        // The costs are read from the definition named by BaseID, not from that of the present
        // level. The number of squares already owned is the index: with one owned, entry 1 is the
        // price of the second. No offer is made once the seats or the listed costs run out.
        if (draft.GoldSquares < Positions
            && Definition(barrackCardDef.BaseID) is { } first && draft.GoldSquares < first.GoldSquareCosts.Length)
        {
            // The celebration runs after the purchase, when the count has already grown: from one
            // square to two, it gilds slot 1, the new one.
            offers.Add(new()
            {
                PurchaseUID = "goldSquare",
                GoPanel = templates.PrefabPurchasePanel_BarrackGoldSquare,
                Price = first.GoldSquareCosts[draft.GoldSquares],
                PurchaseButtonText = TextManager.Msg("SQUAD_Builder_PurchaseGoldSquare_ButtonText"),
                OnPopulate = DescribeGoldSquare,
                OnPurchase = _ => Purchase(
                    done => Profile.RequestGoldBarracks(barrack, done), () => uiCardList[draft.GoldSquares - 1].Gild()),
            });
        }

        if (offers.Count > 0)
            ModalPurchaseListDialog.InvokeAsync(
                offers, addSeparators: true, TextManager.Msg("SQUAD_Builder_Purchase_Title"));
    }

    void DescribeLevelUp(UIElement panel)
    {
        // The minus binds before the ??, so a next level without a definition makes the whole
        // difference null and the gain 0, which leaves the text empty. From a limit of 4 to one of
        // 6 it reads +2.
        var gain = Definition(barrackCardDef.LevelUpID)?.MaximumRank - barrackCardDef.MaximumRank ?? 0;
        panel.Host.Need<UITextBlock>("TextBlock: Rank").Text = $"{barrackCardDef.MaximumRank}";
        panel.Host.Need<UITextBlock>("TextBlock: Rank Data").Text = gain == 0 ? "" : $"<#A2E813>+{gain}</>";
    }

    void DescribeGoldSquare(UIElement panel)
    {
        panel.Host.Need<UITextBlock>("TextBlock: Count").Text = $"{draft!.GoldSquares}";
        panel.Host.Need<UITextBlock>("TextBlock: Desc").Text = TextManager.Msg(
            "SQUAD_Builder_PurchaseGoldSquare_Desc",
            ("<ATKBOOST>", Percent(Tunables.GoldSquadAttackBoost)), ("<HPBOOST>", Percent(Tunables.GoldSquadHPBoost)));
    }

    /// <summary>The seats go first. A change of bank stays for <see cref="BakeChanges"/>.</summary>
    void Purchase(Action<ServerResponseDel> request, Action celebrate)
    {
        // Noted before the server is asked. A new level shows as another FID and a new golden seat
        // as another count, so comparing the pair covers both purchases.
        var before = (barrackCard!.FID, draft!.GoldSquares);
        MenuMode_Helpers.AskServer(done => draft.SaveSeatsBefore(request, done), () =>
        {
            // Looked up by IID, which names the same barrack whatever its level. The definition
            // then follows from the new FID, and both must be in place before ShowBarrack paints
            // them. If a lookup finds nothing, the former value stays.
            barrackCard = Profile.FindCard(barrackCard.IID) ?? barrackCard;
            barrackCardDef = Definition(barrackCard.FID) ?? barrackCardDef;
            ShowBarrack();
            if (before != (barrackCard.FID, draft.GoldSquares)) // or it was refused
                celebrate();
        });
    }
}
