using System.Runtime.InteropServices;
using System.Text;
using static Dravon.Cards.EquippedBuff;

namespace Dravon;

public sealed partial class BuffManager
{
    readonly StringBuilder fragments = new();

    /// <summary>The buffs that count for a stat: the opponent's for a defender's stat, else the player's.</summary>
    /// <param name="forceOwn">The defender is the player.</param>
    public List<EquippedBuff> GetBuffList(int stat, bool forceOwn) =>
        !forceOwn && DefenderStats.Contains(stat) ? opponentBuffs : equippedGeneralBuffs;

    public List<EquippedBuff> GetBuffList(string stat, bool forceOwn) => GetBuffList(Stats.Hash(stat), forceOwn);

    /// <param name="receiver">Whose colour and keys the conditions ask for.</param>
    /// <param name="forceOwn">For a defender's stat, use the player's own buffs and not the opponent's.</param>
    /// <param name="building">Adds what boosters have given it.</param>
    public float ModifyStat(
        float value, int stat, DamageReceiver? receiver = null, bool forceOwn = false,
        BuildingController? building = null, SourceType sources = SourceType.All) =>
        ModifyStat(value, stat, receiver, GetBuffList(stat, forceOwn), building.Alive?.Buffs, sources);

    /// <summary>For an island that is not built: the caller brings the buffs.</summary>
    public float ModifyStat(
        float value, int stat, DamageReceiver? receiver, List<EquippedBuff>? globalBuffs,
        List<EquippedBuff>? buildingBuffs, SourceType sources) =>
        Modify(Modify(value, stat, receiver, globalBuffs, sources), stat, receiver, buildingBuffs, sources);

    public static float ModifyStatBuff(EquippedBuff buff, float value, int stat, DamageReceiver? receiver) =>
        buff.Modify(value, stat, receiver, static (condition, asked) => StatCondition.Holds(condition, asked));

    /// <summary>
    /// The text with the buffs' fragments after it. Fragments that must wait for the hit go to the handler instead.
    /// </summary>
    public string ModifyDamageString(
        string damage, int modifyType, DamageHandlerBase? handler, Weapon? weapon = null, bool forceOwn = false,
        BuildingController? building = null, SourceType sources = SourceType.All) =>
        ModifyDamageString(
            damage, modifyType, handler, weapon, GetBuffList(modifyType, forceOwn), building.Alive?.Buffs, sources);

    public string ModifyDamageString(string damage, int modifyType, Weapon weapon, BuildingController? building) =>
        ModifyDamageString(damage, modifyType, weapon.AttackDamageHandler, weapon, forceOwn: false, building);

    /// <summary>For an island that is not built: the caller brings the buffs.</summary>
    public string ModifyDamageString(
        string damage, int modifyType, DamageHandlerBase? handler, Weapon? weapon, List<EquippedBuff>? globalBuffs,
        List<EquippedBuff>? buildingBuffs, SourceType sources)
    {
        Collect(globalBuffs, sources, modifyType, handler, weapon);
        if ((sources & SourceType.BoosterBuilding) != 0)
            Collect(buildingBuffs, null, modifyType, handler, weapon);
        return WithFragments(damage);
    }

    public string ModifyDamageString(
        string damage, int modifyType, Weapon weapon, List<EquippedBuff>? globalBuffs,
        List<EquippedBuff>? buildingBuffs) =>
        ModifyDamageString(
            damage, modifyType, weapon.AttackDamageHandler, weapon, globalBuffs, buildingBuffs, SourceType.All);

    public string GetBuffString(EquippedBuff buff, int modifyType, DamageHandlerBase? handler, Weapon? weapon)
    {
        Collect(buff, modifyType, handler, weapon);
        return WithFragments("");
    }

    /// <summary>Parts joined by "&amp;&amp;" must all hold; within one, "||" stands between alternatives.</summary>
    public bool CheckStatCondition(string condition, DamageReceiver? receiver) =>
        StatCondition.Holds(condition, receiver);

    public bool CheckStatConditionSingle(string condition, DamageReceiver? receiver) =>
        StatCondition.Of(condition).Holds(receiver);

    /// <summary>
    /// Whether the whole condition is met now. If not, the handler gets the effect with what is left to test at the
    /// hit.
    /// </summary>
    public bool CheckConditionalEffect(
        string condition, string effect, DamageHandlerBase? handler, Weapon? weapon, string buffID)
    {
        var metNow = true;
        List<DamageHandlerBase.DamageCondition>? atHit = null;
        foreach (var part in DamageStringCondition.PartsOf(condition))
        {
            if (part.IsMet(weapon, handler))
                continue;

            metNow = false;
            foreach (var test in part.TestsAtHit)
                (atHit ??= []).Add(test with { }); // each handler keeps results of its own
        }

        if (atHit != null)
            handler?.AddConditionList(atHit, effect, buffID);
        return metNow;
    }

    public bool CheckDamageStringCondition(string condition, Weapon? weapon, DamageHandlerBase? handler) =>
        DamageStringCondition.Of(condition).IsMet(weapon, handler);

    /// <summary>The price that the server will take; 0 and no commodity for a step that has no single price.</summary>
    public int GetMedalLevelUpCost(SquadCardDefinition definition, out string? commodityName)
    {
        var cost = definition.GetMedalLevelUpCost();
        commodityName = cost?.Commodity;
        return cost?.Amount ?? 0;
    }

    static float Modify(float value, int stat, DamageReceiver? receiver, List<EquippedBuff>? buffs, SourceType sources)
    {
        foreach (var buff in CollectionsMarshal.AsSpan(buffs))
        {
            if ((buff.Source & sources) != 0)
                value = ModifyStatBuff(buff, value, stat, receiver);
        }

        return value;
    }

    /// <param name="sources">Null for every buff of the list.</param>
    void Collect(
        List<EquippedBuff>? buffs, SourceType? sources, int modifyType, DamageHandlerBase? handler, Weapon? weapon)
    {
        foreach (var buff in CollectionsMarshal.AsSpan(buffs))
        {
            if (sources == null || (buff.Source & sources) != 0)
                Collect(buff, modifyType, handler, weapon);
        }
    }

    void Collect(EquippedBuff buff, int modifyType, DamageHandlerBase? handler, Weapon? weapon)
    {
        foreach (var entry in buff.Entries)
        {
            if (entry.Stat == modifyType && (entry.Condition.Length == 0
                || CheckConditionalEffect(entry.Condition, entry.Effect, handler, weapon, buff.FriendlyID)))
                fragments.Append(' ').Append(entry.Effect);
        }
    }

    string WithFragments(string damage)
    {
        if (fragments.Length == 0)
            return damage;

        var whole = string.Create(damage.Length + fragments.Length, (damage, fragments), static (text, parts) =>
        {
            parts.damage.CopyTo(text);
            parts.fragments.CopyTo(0, text[parts.damage.Length..], parts.fragments.Length);
        });
        fragments.Clear();
        return whole;
    }
}
