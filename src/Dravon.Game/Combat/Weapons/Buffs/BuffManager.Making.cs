using static Dravon.Cards.EquippedBuff;

namespace Dravon;

public sealed partial class BuffManager
{
    /// <returns>Null for an id that nothing defines.</returns>
    public EquippedBuff? CreateGeneralBuff(string? buffID) =>
        GetGeneralBuff(buffID) is { } buff ? Create(buff.FriendlyID, null, "", SourceType.GeneralSkill) : null;

    /// <summary>Works while its owner leads the squad.</summary>
    public EquippedBuff CreateSquadPassiveThisBuff(string buffID, float[]? values, MetaID squadID) =>
        Create(buffID, values, $"SquadActive=${squadID}", SourceType.SquadPassiveSkill);

    /// <summary>Works while its owner lives.</summary>
    public EquippedBuff CreateSquadPassiveAliveBuff(string buffID, float[]? values, MetaID squadID) =>
        Create(buffID, values, $"SquadAlive=${squadID}", SourceType.SquadPassiveSkill);

    public EquippedBuff CreateSquadPassiveBuff(string buffID, float[]? values, SourceType source) =>
        Create(buffID, values, "", source);

    public EquippedBuff CreateOpponentBuff(string buffID, float[]? values, SourceType source) =>
        Create(buffID, values, "", source);

    /// <param name="goldBoost">Raises each value by this share.</param>
    /// <param name="skillID">The buff works only while this skill runs, or only in its area.</param>
    /// <param name="squadID">The buff works only while this member leads.</param>
    public EquippedBuff CreateHeroItemBuff(
        string buffID, float[]? values, SourceType source, float goldBoost = 0, string? skillID = null,
        bool inArea = false, MetaID? squadID = null)
    {
        if (goldBoost != 0 && values != null)
            values = Array.ConvertAll(values, value => value * (goldBoost + 1));

        List<string> conditions = [];
        if (!string.IsNullOrEmpty(skillID))
            conditions.Add(inArea ? $"AreaActive=${skillID}" : $"SkillActive=${skillID}");
        if (squadID != null)
            conditions.Add($"SquadActive=${squadID}");
        return Create(buffID, values, string.Join("&&", conditions), source);
    }

    public List<EquippedBuff> BuildHeroBuffs(IEnumerable<MetaCard> attributeCards) =>
        Definitions.OfAttributes(attributeCards, CardDefinitionManager.Instance.Catalog);

    /// <summary>An opponent's skills give him what the player's give the player.</summary>
    public List<EquippedBuff> BuildOpponentBuffs(IEnumerable<MetaCard> attributeCards) =>
        BuildHeroBuffs(attributeCards);

    /// <summary>For each member the buffs on its card, then those of its skill.</summary>
    public List<EquippedBuff> BuildSquadBuffs(IEnumerable<MetaCard> squadCards, bool forceAlive)
    {
        List<EquippedBuff> buffs = [];
        HashSet<SquadSkillDefinition> met = [];
        foreach (var card in squadCards)
        {
            for (var i = 0; i < card.BuffCount; i++)
            {
                if (CreateGeneralBuff(card.Buff(i)) is { } buff)
                    buffs.Add(buff);
            }

            if (SquadSkillManager.Instance.GetSkillDef(card.Skill) is not { } skill)
                continue;

            // Active buffs know their skill only by its id: a second set would double what one use does.
            var shared = !met.Add(skill) && skill.Tense != "activeThis";
            buffs.AddRange(BuildSkillBuffs(skill, card.IID, forceAlive)
                .Where(buff => !shared || buff.Source != SourceType.SpecialAttack));
        }

        return buffs;
    }

    /// <summary>
    /// The skill's values are dealt out in turn. An empty active entry uses one up, a passive one not.
    /// </summary>
    public IEnumerable<EquippedBuff> BuildSkillBuffs(SquadSkillDefinition skill, MetaID owner, bool forceAlive)
    {
        var dealt = 0;
        foreach (var id in skill.PassiveBuffs.Where(id => id.Length > 0))
        {
            if (skill.Tense == "passiveThis")
                yield return CreateSquadPassiveThisBuff(id, NextValue(), owner);
            else if (skill.Tense == "passive" || forceAlive)
                yield return CreateSquadPassiveBuff(id, NextValue(), SourceType.SquadPassiveSkill);
            else
                yield return CreateSquadPassiveAliveBuff(id, NextValue(), owner);
        }

        foreach (var id in skill.PassiveThisBuffs.Where(id => id.Length > 0))
            yield return CreateSquadPassiveThisBuff(id, NextValue(), owner);

        if (skill.Tense is not ("active" or "activeThis" or "area"))
            yield break;

        foreach (var id in skill.ActiveBuffs)
        {
            var values = NextValue();
            if (id.Length == 0)
                continue;

            yield return CreateHeroItemBuff(
                id,
                values,
                SourceType.SpecialAttack,
                skillID: skill.FriendlyID,
                inArea: skill.Tense == "area",
                squadID: skill.Tense == "activeThis" ? owner : null);
        }

        float[]? NextValue() => dealt < skill.BuffValues.Length ? [skill.BuffValues[dealt++]] : null;
    }

    EquippedBuff Create(string buffID, float[]? values, string condition, SourceType source) =>
        new(buffID, GetGeneralBuff(buffID), values, condition, source);
}
