namespace Dravon;

public partial class MenuMode_SquadMember
{
    /// <summary>The strip with a squad member's figures and skill.</summary>
    public sealed class XUISquadMemberInfoStrip : XUIItemInfoStrip
    {
        /// <summary>What the button is to offer at this step; see <see cref="XUIItemInfoStrip.Figures"/>.</summary>
        public static string LevelUpCostOf(SquadCardDefinition step)
        {
            if (step.Next is not { } next)
                return "";
            if (!IsPlainLevelUp(step, next))
                return $"{Promote}{step.GetMedalLevelUpCost()}";
            if (HasPrice(step))
                return $"{step.GetMedalLevelUpCost()}";

            var priced = CardDefinitionManager.Instance.Catalog.Chain(next).FirstOrDefault(HasPrice);
            return priced == null ? "" : $"{PromoteDisabled}{priced.GetMedalLevelUpCost()}";

            static bool HasPrice(SquadCardDefinition step) => step.LevelUpCost.Length > 0;
        }

        protected override (string Header, string Description, string Category) GetTexts(MetaCard card)
        {
            if (string.IsNullOrEmpty(card.Skill))
                return ("", "", "");

            var header = TextManager.Msg("SKILLTITLEPREFIX");
            if (SquadSkillManager.Instance.GetSkillDef(card.Skill) is not { } skill)
                return (header, "", "");

            var description = TextManager.Msg(
                $"SKILLDESC_{card.Skill}", ("<ATKSCALE>", skill.AttackScale), ("<ATKCOUNT>", skill.Uses));
            for (var i = 0; i < skill.BuffValues.Length; i++)
                description = description.Replace($"<BUFF{i}>", $"{skill.BuffValues[i]}");

            var category = skill.Category.Length > 0 ? TextManager.Msg($"SKILLCATEGORY_{skill.Category}") : "";
            return (header, description, category);
        }

        protected override Figures GetStats(MetaCard card)
        {
            if (StepOf(card) is not { } step)
                return new() { AttackType = DamageElement.Undefined, LevelUpCost = "" };

            var top = step.GetMaxLevelDef();
            var element = SquadCardDefinition.GetATKType(card);
            var receiver = DefenceFigures.Receiver(element);
            return new(
                step.GetBoostedHP(card, step.Base, step.Next, receiver),
                top.GetBoostedHP(card, step.Base, receiver),
                SquadCardDefinition.BoostATK(step.GetATK(card, step.Base, step.Next), element),
                SquadCardDefinition.BoostATK(top.GetATK(card, step.Base), element),
                step.Level, top.Level, element, LevelUpCostOf(step));
        }
    }
}
