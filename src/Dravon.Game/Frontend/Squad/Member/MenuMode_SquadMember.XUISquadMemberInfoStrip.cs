namespace Dravon;

public partial class MenuMode_SquadMember
{
    /// <summary>The strip with a squad member's figures and skill.</summary>
    public sealed class XUISquadMemberInfoStrip : XUIItemInfoStrip
    {
        static Offer? OfferAt(SquadCardDefinition step)
        {
            if (step.Next is not { } next)
                return null;

            var isPromotion = !IsPlainLevelUp(step, next);
            if (isPromotion || HasPrice(step))
                return new(step.GetMedalLevelUpCost(), isPromotion);

            var priced = CardDefinitionManager.Instance.Catalog.Chain(next).FirstOrDefault(HasPrice);
            return priced == null ? null : new(priced.GetMedalLevelUpCost(), IsPromotion: true, IsDue: false);

            static bool HasPrice(SquadCardDefinition step) => step.LevelUpCost.Length > 0;
        }

        protected override (string Header, string Description, string Category) GetTexts(MetaCard card)
        {
            if (string.IsNullOrEmpty(card.Skill))
                return ("", "", "");

            var header = TextManager.Msg("SKILLTITLEPREFIX");
            if (SquadSkillManager.Instance.GetSkillDef(card.Skill) is not { } skill)
                return (header, "", "");

            var category = skill.Category.Length > 0 ? TextManager.Msg($"SKILLCATEGORY_{skill.Category}") : "";
            return (header, XUIFullScreenCard.SkillText(card.Skill), category);
        }

        protected override Figures GetStats(MetaCard card)
        {
            if (StepOf(card) is not { } step)
                return new() { AttackType = DamageElement.Undefined };

            var top = step.GetMaxLevelDef();
            var element = SquadCardDefinition.GetATKType(card);
            var receiver = DefenceFigures.Receiver(element);
            return new(
                step.GetBoostedHP(card, step.Base, step.Next, receiver),
                top.GetBoostedHP(card, step.Base, receiver),
                SquadCardDefinition.BoostATK(step.GetATK(card, step.Base, step.Next), element),
                SquadCardDefinition.BoostATK(top.GetATK(card, step.Base), element),
                step.Level, top.Level, element, OfferAt(step));
        }
    }
}
