namespace Dravon;

/// <summary>A squad member's figures and prices for the player of this device.</summary>
public static class SquadDefinitionExtensions
{
    /// <summary>What the widget of a squad card shows, with the player's buffs.</summary>
    public readonly record struct UIStats(
        string BaseID, string Icon, int Rank, int Level, int HitPoints, float Attack, DamageElement Colour);

    static RuleContext Rules => ProfileManager.Instance.Rules;

    extension(SquadCardDefinition step)
    {
        public static int GetLevel(MetaCard card) => SquadCardDefinition.GetLevel(card, Rules);

        public static float GetHP(MetaCard card) => SquadCardDefinition.GetHP(card, Rules);

        public static float GetATK(MetaCard card) => SquadCardDefinition.GetATK(card, Rules);

        public static SquadCardDefinition? GetCurrentSquadDef(string friendlyID) =>
            SquadCardDefinition.GetCurrentSquadDef(friendlyID, Rules);

        public static CommodityAmount? GetOpenPromotion(MetaCard card) =>
            SquadCardDefinition.GetOpenPromotion(card, Rules);

        public static DamageElement GetATKType(MetaCard card) => MenuMode_Helpers.GetWeaponDamageType(card.Weapon);

        public static int GetBoostedHP(MetaCard card) => GetBoostedHP(card, DefenceFigures.Receiver(GetATKType(card)));

        /// <param name="receiver">Decides which of the buffs for one colour apply.</param>
        public static int GetBoostedHP(MetaCard card, DamageReceiver? receiver) => BoostHP(GetHP(card), receiver);

        public static float GetBoostedATK(MetaCard card) => GetBoostedATK(card, GetATKType(card));

        public static float GetBoostedATK(MetaCard card, DamageElement colour) => BoostATK(GetATK(card), colour);

        /// <param name="golden">Whether the member sits in a golden seat.</param>
        public static int GetSeatedHP(MetaCard card, bool golden) =>
            (int)(GetBoostedHP(card) * MetaConstsManager.MetaConsts.SeatBoosts(golden).Health);

        /// <inheritdoc cref="GetSeatedHP"/>
        public static int GetSeatedATK(MetaCard card, bool golden) =>
            (int)(GetBoostedATK(card) * MetaConstsManager.MetaConsts.SeatBoosts(golden).Attack);

        public static float BoostATK(float attack, DamageElement colour) => MathF.Floor(ExactAttack(attack, colour));

        public static UIStats GetUIStats(MetaCard card)
        {
            var shown = Rules.Definition<SquadCardDefinition>(card);
            var colour = GetATKType(card);
            var attack = ExactAttack(GetATK(card), colour);
            return new(
                shown?.BaseID ?? "",
                shown?.Icon ?? "",
                shown?.Rank ?? 0,
                GetLevel(card),
                GetBoostedHP(card),
                attack,
                colour);
        }

        public int GetHP(MetaCard card, SquadCardDefinition? baseDef, SquadCardDefinition? next) =>
            step.GetHP(card, baseDef, next, Rules);

        public float GetHP(MetaCard card, SquadCardDefinition? baseDef) => step.GetHP(card, baseDef, step.Next, Rules);

        public float GetATK(MetaCard card, SquadCardDefinition? baseDef, SquadCardDefinition? next) =>
            step.GetATK(card, baseDef, next, Rules);

        public float GetATK(MetaCard card, SquadCardDefinition? baseDef) =>
            step.GetATK(card, baseDef, step.Next, Rules);

        public List<CommodityAmount> GetLevelUpCost() => step.GetLevelUpCost(Rules);

        public CommodityAmount? GetMedalLevelUpCost() => step.GetMedalLevelUpCost(Rules);

        public List<CommodityAmount> GetImmediateLevelUpCost() => step.GetImmediateLevelUpCost(Rules);

        public TimeSpan GetBuffedLevelUpTime() => step.GetBuffedLevelUpTime(Rules);

        public int GetBoostedHP(
            MetaCard card, SquadCardDefinition? baseDef, SquadCardDefinition? next, DamageReceiver? receiver) =>
            BoostHP(step.GetHP(card, baseDef, next), receiver);

        public int GetBoostedHP(MetaCard card, SquadCardDefinition? baseDef, DamageReceiver? receiver) =>
            BoostHP(step.GetHP(card, baseDef), receiver);
    }

    static int BoostHP(float hitPoints, DamageReceiver? receiver) =>
        (int)BuffManager.Instance.ModifyStat(hitPoints, BuffManager.SquadHPHash, receiver);

    static float ExactAttack(float attack, DamageElement colour)
    {
        var attacker = new DamageAttacker();
        attacker.SetOwner(DamageHandlerBase.Owner.Player);
        var modifiers = BuffManager.Instance.ModifyDamageString("", BuffManager.SquadAttackHash, attacker);
        attacker.ParseAttacker(colour, attack, modifiers);
        return attacker.GetResolvedDamage(colour.ColourName);
    }
}
