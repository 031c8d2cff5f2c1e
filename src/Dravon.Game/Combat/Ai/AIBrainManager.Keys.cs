namespace Dravon;

public sealed partial class AIBrainManager
{
    /// <summary>The class behind each key of an AI string, by its name.</summary>
    static readonly Dictionary<string, string> ActionDictionary = new()
    {
        ["routefollow"] = "AIAction_RouteFollow",
        ["squadfire"] = "AIAction_SquadFire",
        ["squadreload"] = "AIAction_SquadReload",
        ["squadhit"] = "AIAction_SquadHit",
        ["squadintro"] = "AIAction_SquadIntro",
        ["cutscene"] = "AIAction_CutsceneCharacterVictory",
        ["cutscenedefeat"] = "AIAction_CutsceneCharacterDefeat",
        ["trackspawn"] = "AIAction_TrackSpawnNode",
        ["ikhands"] = "AIAction_IKHands",
        ["squadmove"] = "AIAction_SquadMove",
        ["squadmovesupport"] = "AIAction_SquadMoveSupport",
        ["squadmovesupportfly"] = "AIAction_SquadMoveSupportFly",
        ["squadmove2"] = "AIAction_SquadMove2",
        ["squadmoveflight"] = "AIAction_SquadMoveFlight",
        ["squadmoveflight2"] = "AIAction_SquadMoveFlight2",
        ["squadfire2"] = "AIAction_SquadFire2",
        ["squadfire3"] = "AIAction_SquadFire3",
        ["squadfiresupport"] = "AIAction_SquadFireSupport",
        ["squadpetkeeper"] = "AIAction_SquadPetKeeper",
        ["squadsurfacemods"] = "AIAction_SquadSurfaceMods",
        ["fire2"] = "AIAction_Fire2",
        ["squaddeath"] = "AIAction_SquadDeath",
        ["squadslowmo"] = "AIAction_SquadSlowMo",
        ["squadinactive"] = "AIAction_SquadInactive",
        ["squadrunon"] = "AIAction_SquadRunOn",
        ["squadteleport"] = "AIAction_SquadTeleport",
        ["squaddebugweapons"] = "AIAction_DebugWeapons",
        ["uisquadfire"] = "AIAction_UISquadFire",
        ["uisquadidle"] = "AIAction_UISquadIdle",
        ["subboss"] = "AIAction_SubBoss",
        ["weaponturnrates"] = "AIAction_WeaponTurnRates",
        ["mechbossfire"] = "AIAction_MechBossFire",
        ["mechbossfire2"] = "AIAction_MechBossFire2",
        ["mechbossmove"] = "AIAction_MechBossMove",
        ["mechbossdeath"] = "AIAction_MechBossDeath",
        ["mechweapon"] = "AIAction_MechWeapon",
        ["minedeployer"] = "AIAction_TurretMineDeployer",
        ["mineinactive"] = "AIAction_MineInactive",
        ["mineactive"] = "AIAction_MineActive",
        ["mineexplode"] = "AIAction_MineExplode",
        ["turretinactiveas"] = "AIAction_TurretInactiveAS2",
        ["turretfire"] = "AIAction_TurretFire",
        ["turretdeath"] = "AIAction_TurretDeath",
        ["turretbehaviour"] = "AIAction_TurretBehaviour",
        ["turrethit"] = "AIAction_TurretHit",
        ["vehicleweapons"] = "AIAction_VehicleWeapons",
        ["turretfrontend"] = "AIAction_TurretsFrontEnd",
        ["multiaction"] = "AIAction_Multibehaviour",
        ["turretmultiaction"] = "AIAction_TurretMultiBehaviour",
        ["helimove"] = "AIAction_HeliAssaultMove",
        ["heliattack"] = "AIAction_HeliAssaultAttack",
        ["heliintro"] = "AIAction_HeliAssaultTakeOff",
        ["flymove"] = "AIAction_FlyCharacterMove",
        ["brain"] = "AIAction_SetBrainProperties",
        ["fire"] = "AIAction_Fire",
        ["death2"] = "AIAction_Death",
        ["deathjetpack"] = "AIAction_Death",
        ["hit"] = "AIAction_Hit",
        ["moveto"] = "AIAction_MoveTo",
        ["patrol"] = "AIAction_Patrol",
        ["intro"] = "AIAction_Intro",
        ["teleport"] = "AI_ActionTeleportSpawn",
        ["shield"] = "AIAction_EnemyShield",
        ["weaponstages"] = "AIAction_WeaponStages",
        ["strafe"] = "AIAction_Strafe",
        ["rungun"] = "AIAction_RunAndGun",
        ["deleteoffscreen"] = "AIAction_DeleteOffscreen",
        ["intropvp"] = "AIAction_IntroPVP",
    };

    readonly Dictionary<string, Type?> actionClasses = [];

    public static bool IsActionKey(string key) => ActionDictionary.ContainsKey(key);

    /// <returns>Null for an unknown key, and for one whose class this build does not have.</returns>
    public Type? ActionClass(string key)
    {
        if (actionClasses.TryGetValue(key, out var known) || !ActionDictionary.TryGetValue(key, out var name))
            return known;

        var found = typeof(AIAction).Assembly.GetType($"{nameof(Dravon)}.{name}");
        if (found == null)
            Log.Info($"AI action {key} is left out: there is no {name}");
        return actionClasses[key] = found;
    }
}
