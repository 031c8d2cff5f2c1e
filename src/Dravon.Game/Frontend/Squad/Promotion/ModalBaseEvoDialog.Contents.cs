namespace Dravon;

// The cards before and after, what the step brings, and its prices.
public abstract partial class ModalBaseEvoDialog
{
    readonly XUIMiniSquadCard uiBaseCard = new(), uiResultCard = new();

    static VariableDecorator Gain(int order, string key, string icon, float now, float next) => new(
        order, TextManager.Msg(key), icon, () => MenuMode_Helpers.FormatFPNumber(now),
        next == now ? null : () => MenuMode_Helpers.FormatFPNumber(next - now));

    void Populate()
    {
        BaseCard = ProfileManager.Instance.FindCard(BaseCard.IID) ?? BaseCard;
        Show("Grid: Evo", Evolved != null);
        Show("Grid:InfoPanel", Evolved == null);
        Show("Grid: SquadCard Base", Evolved == null);
        if (Evolved == null)
        {
            uiBaseCard.PopulateFromMetaID(BaseCard.IID);
            uiResultCard.DisableClick();
            ShowPromotion();
        }
        else
        {
            uiResultCard.PopulateForSquadCard(Evolved, showRank: true, showATK: false, showPrestige: false);
            uiResultCard.EnabledPreviewOnClick();
            uiResultCard.EnabledPreviewOnPressureTouch();
        }

        ShowPrices();
        Host.Need<UITextBlock>("TextBlock:Title").Text = GetTitle();
    }

    void Show(string element, bool shown) => Host.Need<UIElement>(element).SetShown(shown);

    void ShowPromotion()
    {
        var result = BaseCardDef.Next!;
        var maxRank = SquadCardDefinition.GetMaxRank(result);
        var intoTop = result.Rank >= maxRank;
        var bringsBuff = intoTop && !ModalPickPathDialog.HasAllBuffs(BaseCard);
        var stars = BaseCard.BuffCount + (bringsBuff ? 1 : 0);
        Host.Need<UITextBlock>("TextBlock:Rank").Text = $"{(intoTop ? stars : result.Rank)}";
        Show("TextBlock:Rank", !intoTop || stars > 0);
        Show("Image:Star", intoTop);
        uiResultCard.Populate(result.FriendlyID, BaseCard.PrestigeLevel, stars);

        Show("TextBlock: Boat", BarrackCardDefinition.Outgrows(result.Rank, ProfileManager.Instance.Rules));

        var rows = Host.Need<UIStackPanel>("StackPanel:Info");
        rows.DestroyChildElements();
        UIInfoDialog.AddStatLines(
            rows, GainsOf(new() { FID = result.FriendlyID, PrestigeLevel = BaseCard.PrestigeLevel }, bringsBuff));
    }

    IEnumerable<VariableDecorator> GainsOf(MetaCard next, bool bringsBuff)
    {
        var card = BaseCard;
        MenuMode_Helpers.GetDamageSpriteAndColour(SquadCardDefinition.GetATKType(card), out var sprite, out _);
        yield return Gain(
            1, "SQUADEVO_HitPoints", "Icon_HP", SquadCardDefinition.GetBoostedHP(card),
            SquadCardDefinition.GetBoostedHP(next));
        yield return Gain(
            2, "SQUADEVO_Damage", sprite, SquadCardDefinition.GetBoostedATK(card),
            SquadCardDefinition.GetBoostedATK(next));

        var reward = BaseCardDef.LevelUpReward?.LastOrDefault(entry => Pairs.Name(entry) == Commodities.XP);
        var xp = Pairs.TryParse(reward, out _, out var amount)
            ? ProfileManager.Instance.Rules.ModifyDown(amount, Stats.XPBoost)
            : 0;
        if (xp > 0)
            yield return Gain(3, "SQUADEVO_XP", Commodities.XP, 0, xp) with { Value1 = null };
        if (bringsBuff)
            yield return Gain(4, "SQUADEVO_NumBuffs", "Icon_Buff", card.BuffCount, card.BuffCount + 1);
    }

    void ShowPrices()
    {
        var costs = GetLevelUpCost();
        var atOnce = Evolved == null ? GetImmediateLevelUpCost() : [.. costs.Take(1)];
        var immediateRow = Host.Need("Grid:Immediate").Need<UIStackPanel>("StackPanel:Currency");
        Show("Grid:Immediate", Evolved != null || PriceRow.IsChoice(atOnce, costs));
        immediateRow.SetShown(atOnce.Count > 0);
        buttonImmediate.PopulateForText("");
        if (atOnce.Count > 0)
        {
            buttonImmediate.PopulateForCommodities(atOnce);
            PriceRow.Show(immediateRow, atOnce);
        }

        buttonImmediate.GetButton().SetText(
            TextManager.Msg(Evolved == null ? "SQUADEVO_Immediate" : "SQUADPICKPATH_EvolveButton"));
        Show("Grid:Upgrade", Evolved == null);
        PriceRow.Show(Host.Need("Grid:Upgrade").Need<UIStackPanel>("StackPanel:Currency"), costs);
        Host.Need<UITextBlock>("TextBlock: Prompt").Text = TextManager.Msg("SQUADEVO_Upgrade");
        Host.Need<UITextBlock>("TextBlock:Time").Text = MenuMode_Helpers.FormatTimeShort(GetBuffedLevelUpTime());
    }
}
