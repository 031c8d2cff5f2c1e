namespace Dravon;

/// <summary>The promotion or evolution of a squad member.</summary>
public sealed class ModalSquadEvoDialog : ModalBaseEvoDialog
{
    protected override string GetCardType() => ProfileManager.SquadCardType;

    protected override List<CommodityAmount> GetImmediateLevelUpCost() => BaseCardDef.GetImmediateLevelUpCost();

    protected override List<CommodityAmount> GetLevelUpCost() =>
        Evolved != null ? [.. BaseCardDef.TransmuteCost.Take(1)]
        : BaseCardDef.GetMedalLevelUpCost() is { } medals ? [medals]
        : [];

    protected override TimeSpan GetBuffedLevelUpTime() =>
        Evolved == null ? BaseCardDef.GetBuffedLevelUpTime() : TimeSpan.Zero;

    protected override string GetTitle()
    {
        if (Evolved != null)
            return TextManager.Msg(
                "SQUADEVO_EvolveTitle", ("<VALUE>", CardDefinitionManager.TitleOf(StepOf(Evolved).BaseID)));

        var rank = BaseCardDef.Rank < SquadCardDefinition.GetMaxRank(BaseCardDef)
            ? MenuMode_Helpers.GetRankName(BaseCardDef.Rank + 1)
            : $" <?SquadCard_StarRank:0.8>{BaseCard.BuffCount + 1} {TextManager.Msg("RANKNAME_MAX")}";
        return TextManager.Msg("SQUADEVO_Title", ("<RANK>", rank));
    }
}
