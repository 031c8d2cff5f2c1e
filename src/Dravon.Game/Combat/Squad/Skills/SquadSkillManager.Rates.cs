/*
 * Holds the rates of fire, fire chances and bombardment flags that result from the current buffs.
 * UpdateSkillEffects asks BuffManager for each element and owner type and stores the answers in
 * the tables; the getters only read them. A change of buffs therefore shows only after the next
 * UpdateSkillEffects, which runs when the level is ready and when a skill fires or ends.
 */
using static Dravon.BuffManager;

namespace Dravon;

// What the buffs in force do to everybody's fire, worked out whenever they may have changed.
public sealed partial class SquadSkillManager
{
    /// <summary>Rates and chances are in per cent.</summary>
    const float Unchanged = 100;

    readonly Dictionary<DamageElement, bool> bombardmentSuppressed = [];
    readonly Dictionary<DamageElement, float> rofElement = [], fireChanceElement = [];
    readonly Dictionary<Weapon.OwnerType, float> rofEnemyType = [], fireChanceEnemyType = [];

    public void UpdateSkillEffects()
    {
        RefreshBombardmentFlags();
        RefreshROF();
    }

    /// <summary>The factor on the rate of fire of such weapons.</summary>
    public float GetROF(DamageElement element, Weapon.OwnerType enemyType) =>
        Factor(rofEnemyType, enemyType) * Factor(rofElement, element);

    /// <summary>The share of a pattern's bullets that leave such weapons.</summary>
    public float GetFireChance(DamageElement element, Weapon.OwnerType enemyType) =>
        Factor(fireChanceEnemyType, enemyType) * Factor(fireChanceElement, element);

    public bool BombardmentSuppressed(DamageElement element) => bombardmentSuppressed.GetValueOrDefault(element);

    public string GetROFDebugString() => $"ROF Element\n{Lines(rofElement)}\nROF Enemy Type\n{Lines(rofEnemyType)}";

    public string GetFireChanceDebugString() =>
        $"FireChance Element\n{Lines(fireChanceElement)}\nFireChance Enemy Type\n{Lines(fireChanceEnemyType)}";

    /// <summary>
    /// Turns per cent into a factor, and a missing entry into 1. GetROF and GetFireChance multiply
    /// two of these: 50 for the type and 150 for the element give 0.5 * 1.5 = 0.75.
    /// </summary>
    static float Factor<T>(Dictionary<T, float> table, T key) where T : Enum =>
        table.GetValueOrDefault(key, Unchanged) / Unchanged;

    static string Lines<T>(Dictionary<T, float> table) where T : Enum =>
        string.Concat(table.Select(entry => $"{entry.Key} : {entry.Value:G7}\n"));

    static DamageReceiver ReceiverOf(DamageElement element)
    {
        var receiver = new DamageReceiver();
        receiver.ParseReceiver(element, "");
        return receiver;
    }

    void RefreshBombardmentFlags()
    {
        foreach (var element in Enum.GetValues<DamageElement>())
        {
            // Starts from 0, so without a buff the flag is off; a result of exactly StatIsOnAbove
            // is off too.
            bombardmentSuppressed[element] =
                BuffManager.Instance.ModifyStat(0, BombardmentHash, ReceiverOf(element)) > StatIsOnAbove;
        }
    }

    void RefreshROF()
    {
        var buffs = BuffManager.Instance;
        foreach (var element in Enum.GetValues<DamageElement>())
        {
            var receiver = ReceiverOf(element);
            // Starts from Unchanged, so an element that no buff touches stays at 100.
            rofElement[element] = buffs.ModifyStat(Unchanged, EnemyROFHash, receiver);
            fireChanceElement[element] = buffs.ModifyStat(Unchanged, EnemyFireChanceHash, receiver);
        }

        foreach (var type in Enum.GetValues<Weapon.OwnerType>())
        {
            var receiver = new DamageReceiver();
            // The receiver is found by the enum member's name, such as "PlayerHuman_ON", so
            // renaming a member changes what is matched.
            receiver.ParseReceiver($"{type}_ON");
            // Only the rate of fire has a stat of its own for the squad; the fire chance below
            // uses one stat for all types.
            var stat = type == Weapon.OwnerType.PlayerHuman ? SquadROFHash : EnemyROFHash;
            rofEnemyType[type] = buffs.ModifyStat(Unchanged, stat, receiver);
            fireChanceEnemyType[type] = buffs.ModifyStat(Unchanged, EnemyFireChanceHash, receiver);
        }
    }
}
