namespace Dravon;

/// <summary>A squad member's figures and prices for the player of this device.</summary>
public static partial class SquadDefinitionExtensions
{
    static RuleContext Rules => ProfileManager.Instance.Rules;

    extension(SquadCardDefinition step)
    {
        public static int GetLevel(MetaCard card) => SquadCardDefinition.GetLevel(card, Rules);

        public static float GetHP(MetaCard card) => SquadCardDefinition.GetHP(card, Rules);

        public static float GetATK(MetaCard card) => SquadCardDefinition.GetATK(card, Rules);

        public static SquadCardDefinition? GetCurrentSquadDef(string friendlyID) =>
            SquadCardDefinition.GetCurrentSquadDef(friendlyID, Rules);

        public int GetHP(MetaCard card, SquadCardDefinition? baseDef, SquadCardDefinition? next) =>
            step.GetHP(card, baseDef, next, Rules);

        public float GetHP(MetaCard card, SquadCardDefinition? baseDef) => step.GetHP(card, baseDef, step.Next, Rules);

        public float GetATK(MetaCard card, SquadCardDefinition? baseDef, SquadCardDefinition? next) =>
            step.GetATK(card, baseDef, next, Rules);

        public float GetATK(MetaCard card, SquadCardDefinition? baseDef) =>
            step.GetATK(card, baseDef, step.Next, Rules);

        public List<CommodityAmount> GetLevelUpCost() => step.GetLevelUpCost(Rules);

        public CommodityAmount? GetMedalLevelUpCost() => step.GetMedalLevelUpCost(Rules);

        public CommodityAmount GetImmediateLevelUpCost() => step.GetImmediateLevelUpCost(Rules);

        public TimeSpan GetBuffedLevelUpTime() => step.GetBuffedLevelUpTime(Rules);
    }
}
