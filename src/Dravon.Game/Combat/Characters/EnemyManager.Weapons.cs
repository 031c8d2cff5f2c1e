using static Dravon.BuffManager;
using static Dravon.WeaponDatabase;

namespace Dravon;

public sealed partial class EnemyManager
{
    /// <summary>For an enemy whose card names no damage.</summary>
    const float DefaultDPS = 100;

    /// <param name="modifierTypeHashs">The buffs of these stats add their texts to the one given.</param>
    /// <param name="o">Counts only the first time.</param>
    public static void SetWeaponDPS(
        SceneObject weapon, float dps, DamageElement colour, ReadOnlySpan<int> modifierTypeHashs,
        string deckWeaponStringAppend, DamageHandlerBase.Owner o, BuildingController? ownerBuilding)
    {
        if (weapon.Get<Weapon>().Alive is not { WeaponDBInstance: not null } gun)
            return;

        if (gun.AttackDamageHandler is not { } attacker)
        {
            attacker = gun.AttackDamageHandler = new DamageAttacker();
            attacker.SetOwner(o);
        }

        gun.IsSecondary = modifierTypeHashs.Contains(SecondaryAttackHash);
        var perShot = gun.GetBulletsPerSecond() is > 0 and var rate ? dps / rate : 0;
        attacker.Clear();

        var modifiers = deckWeaponStringAppend;
        foreach (var stat in modifierTypeHashs)
            modifiers = BuffManager.Instance.ModifyDamageString(modifiers, stat, gun, ownerBuilding);
        attacker.ParseAttacker(colour, perShot, modifiers);
        attacker.ParseConditionStrings();
    }

    /// <summary>The same for a defender's weapon, with all that raises the attack of its kind.</summary>
    public static void ArmDefender(
        SceneObject weapon, float dps, DamageElement colour, EnemyCard card, BuildingController? building)
    {
        if (card.IsVehicle)
            dps = BuffManager.Instance.ModifyStat(dps, VehicleATKHash, building: building);
        SetWeaponDPS(
            weapon, dps, colour,
            card.IsMechWeapon ? [EnemyAttackHash, BuildingATKHash, MechATKHash] : [EnemyAttackHash, BuildingATKHash],
            card.DamageWeaponString, DamageHandlerBase.Owner.Enemy, building);
    }

    public static void CreateEnemyEquipment(EnemyCard card, CharController controller)
    {
        if (card.Equipment.Length > 0)
            CreateEnemyEquipment(card.Equipment, controller);
    }

    public static void CreateEnemyEquipment(string equipmentID, CharController controller)
    {
        if (WeaponManager.Instance.CreateEquipment(equipmentID).Alive is not { } equipment)
            return;

        var bone = GetWeaponByID(equipmentID) is { } entry ? entry.AnimType : "Shoulders";
        controller.AttachEquipmentToBone(equipment.Transform, bone, equipmentID);
    }

    /// <returns>The first weapon that was made of the card's first entry.</returns>
    public WeaponInstance? CreateEnemyWeapons(
        EnemyCard enemyCard, EnemyBaseController enemyController, bool isSquad, bool isHuman, EnemyBaseSpawn spawnPoint)
    {
        enemyController.ClearWeapons();
        var owner = !isSquad ? enemyController.AiBrain.Alive?.GetWeaponOwnerType() ?? Weapon.OwnerType.Enemy
            : isHuman ? Weapon.OwnerType.PlayerHuman
            : Weapon.OwnerType.PlayerAI;

        WeaponInstance? first = null;
        foreach (var (index, id) in enemyCard.WeaponIDs.Index())
        {
            if (id.Length == 0)
                continue;

            List<string> group = [id, .. GetWeaponByID(id)?.SubWeapons?.Where(sub => GetWeaponByID(sub) != null) ?? []];
            WeaponProjectile? lead = null;
            foreach (var instance in group.Select(CreateWeaponInstance))
            {
                first ??= index == 0 ? instance : null;
                var weapon = WeaponManager.Instance.CreateWeapon(instance, owner, enemyController.GetCharacterTypeMask());
                if (weapon == null)
                    continue;

                enemyController.AddWeapon(weapon.Transform);
                if (lead == null)
                    lead = weapon.Get<WeaponProjectile>();
                else if (string.IsNullOrEmpty(instance.ParentNode))
                    AlignWithMuzzle(weapon, lead);

                var share = instance.DamageSplit > 0 ? instance.DamageSplit : 1f / group.Count;
                Arm(weapon, instance.GetDamageElement(), share, index == 0, enemyCard, enemyController, spawnPoint.BuildingOwner);
                foreach (var renderer in weapon.AllBelow<Renderer>())
                    (renderer.CastShadows, renderer.ReceiveShadows) = (true, false);
            }
        }

        return first;
    }

    static void AlignWithMuzzle(SceneObject weapon, WeaponProjectile lead)
    {
        if (weapon.Get<WeaponProjectile>().Alive?.WeaponTipLocator != null && lead.WeaponTipLocator != null)
            weapon.Transform.LocalPosition = lead.WeaponTipLocator.Transform.LocalPosition;
    }

    static void Arm(
        SceneObject weapon, DamageElement colour, float share, bool primary, EnemyCard card, EnemyBaseController bearer,
        BuildingController? building)
    {
        var isHero = bearer.HeroCardDefinition != null;
        var dps = share * (isHero && !primary ? card.DPSMax : card.DPSMin);

        if (!isHero && bearer.SquadCardDefinition == null)
        {
            ArmDefender(weapon, dps > 0 ? dps : DefaultDPS, colour, card, building);
            return;
        }

        var squad = SquadManager.Instance;
        var match = squad.AllSquadElementMatch ? " squadElementMatch_ON " : "";
        SetWeaponDPS(
            weapon, dps, colour,
            !isHero ? [SquadAttackHash]
            : primary ? [SquadAttackHash, HeroAttackHash]
            : [SquadAttackHash, HeroAttackHash, SecondaryAttackHash],
            card.DamageWeaponString + match + squad.SquadIDBuffString, DamageHandlerBase.Owner.Player, building);
    }
}
