namespace Dravon;

/// <summary>The player's squad in a mission: who is in it, who lives, and who leads.</summary>
/// <remarks>A member's slot is also its index in every list here.</remarks>
public sealed partial class SquadController : MonoSingletonAuto<SquadController>
{
    public const int MaxSquadMembers = SquadManager.CardsPerBank;

    /// <summary>Skills are off while the stat that disables them is above this.</summary>
    const float SkillsDisabledAbove = 50;

    /// <summary>A card that counts as the leader, so that a screen can show what it would do.</summary>
    [Runtime] public MetaID SquadActiveOverride = new(0);

    /// <summary>Everybody counts as alive and skilled; for the buffs of a member who is just being spawned.</summary>
    [Runtime] public bool OverrideAliveSkills;

    public EasingFunctions.EaseType CrouchToStandBlendType = EasingFunctions.EaseType.ExpoEaseInOut;
    public float CrouchToStandBlendTime = 0.3f;

    readonly List<EnemyBaseController> squadControllers = new(MaxSquadMembers);
    readonly bool[] squadAlive = new bool[MaxSquadMembers];
    int activeSquadIndex;
    bool slowMoAllowed = true, mechStartup, forceKillSquad;

    public List<PlayerBaseSpawn> SquadSpawners { get; } = new(MaxSquadMembers);

    /// <summary>The spawn points count it up, and wait for their turn by it.</summary>
    [Runtime] public int SquadSpawnCount { get; set; }

    /// <summary>Switches on a spawn point for each card of the squad. The members come in the next steps.</summary>
    public void CreateSquad()
    {
        Array.Clear(squadAlive);
        SquadSpawners.Clear();
        (mechStartup, forceKillSquad, activeSquadIndex, SquadSpawnCount) = (false, false, 0, 0);
        GetHealthComponent().SetFullHealth(0, 0);

        var size = MissionManager.ActiveMissionInstance?.MissionDecks.GetEnemyDeckSize(SquadManager.SquadDeck) ?? 0;
        for (var slot = 0; slot < MaxSquadMembers; slot++)
        {
            // Those behind a gap stay out too: they would wait for their turn for ever.
            if (SpawnPointOf(slot).Alive is not { } spawn)
            {
                Log.Error($"The level has no spawn point for place {slot + 1} of the squad");
                return;
            }

            if (slot >= size)
                continue;

            spawn.SetPlayerSpawn();
            spawn.Host.Active = true;
            spawn.EnableSidekickSpawner(false);
            SquadSpawners.Add(spawn);
            squadAlive[slot] = true;
        }
    }

    /// <summary>Lists the members who have spawned, and gives the player control of the leader.</summary>
    /// <param name="forceCleanUp">False keeps a list that has been made.</param>
    public void RefreshSquadControllers(bool forceCleanUp)
    {
        if (forceCleanUp || squadControllers.Count == 0)
        {
            squadControllers.Clear();
            foreach (var spawn in SquadSpawners)
            {
                if (spawn.Alive?.EnemyController.Alive is not { } member || member.AiBrain == null)
                    continue;

                squadControllers.Add(member);
                member.AiBrain.IsPlayerControlled = (int)spawn.InitialReservationId == activeSquadIndex + 1;
            }
        }

        if (GetSquadController(activeSquadIndex).Alive is { } leader)
            AIBrainManager.MainPlayer = leader.Host;
    }

    public void DestroySquad()
    {
        KillAllEnemies();
        foreach (var spawn in SquadSpawners)
        {
            if (spawn == null)
                continue;

            (spawn.Enemy, spawn.EnemyController) = (null, null);
            spawn.Host.Active = false;
        }

        SquadSpawners.Clear();
        squadControllers.Clear();
    }

    public void KillAllEnemies()
    {
        foreach (var enemy in EnemyManager.Instance.EnemyList.ToArray())
            enemy.Alive?.SetFlaggedForRemoval();
        foreach (var scene in SceneObject.All<ActionScene>(inactive: false))
        {
            if (scene.DisableOnCompletion)
                scene.Host.Active = false;
        }
    }

    /// <summary>The player gives up. The leader dies as ever, and that ends the level.</summary>
    public void KillSquad()
    {
        forceKillSquad = true;
        if (squadControllers.Count == 0)
            Array.Clear(squadAlive); // still aboard, where nobody can fall

        for (var slot = 0; slot < squadControllers.Count; slot++)
        {
            if (slot == activeSquadIndex)
                continue;

            squadAlive[slot] = false;
            GetSquadController(slot).Alive?.Get<Health>().Alive?.Value = 0;
        }

        GetActiveSquadMember().Alive?.Hit(
            new HitInfo { Damage = HitInfo.REMOVE_DAMAGE, Type = HitInfo.DamageType.RemoveHit, NoXP = true });
    }

    /// <summary>Empty until the landing is over.</summary>
    public List<EnemyBaseController> GetSquad() => squadControllers;

    /// <summary>Whom the spawn points hold now, also during the landing.</summary>
    public List<EnemyBaseController> GetWholeSquad() =>
        [.. SquadSpawners.Select(spawn => spawn.Alive?.EnemyController.Alive).OfType<EnemyBaseController>()];

    public EnemyBaseController? GetSquadController(int i) =>
        (uint)i < squadControllers.Count ? squadControllers[i].Alive : null;

    public EnemyBaseController? GetSquadController(string metaID) => GetSquadController(GetSquadIdx(metaID));

    /// <returns>-1 if no member has that card.</returns>
    public int GetSquadIdx(string metaID)
    {
        for (var slot = 0; slot < squadControllers.Count; slot++)
        {
            if (GetSquadController(slot).Alive?.MetaCard?.IID.ID == metaID)
                return slot;
        }

        return -1;
    }

    /// <returns>Far more than any island is wide, without a squad.</returns>
    public float DistanceToNearest(Vector3 point)
    {
        var nearest = float.MaxValue;
        foreach (var member in squadControllers)
            nearest = MathF.Min(nearest, Vector3.DistanceSquared(point, member.Transform.Position));
        return MathF.Sqrt(nearest);
    }

    /// <summary>The member who leads; null while there is no squad.</summary>
    public EnemyBaseController? GetActiveSquadMember() => GetSquadController(activeSquadIndex);

    public EnemyBaseController? GetRandomSquadMember() =>
        squadControllers.Count == 0 ? null : GetSquadController(Rand.RandomInt(squadControllers.Count));

    public void EnableSquadMember(int i, bool bEnable)
    {
        if ((uint)i < SquadSpawners.Count)
            SquadSpawners[i].Alive?.EnemyController.Alive?.Host.Active = bEnable;
    }

    public void EnableSingleSquadMember(int i)
    {
        for (var slot = 0; slot < SquadSpawners.Count; slot++)
            EnableSquadMember(slot, slot == i);
    }

    public int SquadIndexActive() => activeSquadIndex;

    public bool IsSquadIndexActive(int index) => index == activeSquadIndex;

    /// <summary>The members themselves see to it that the old leader leaves and the new one takes control.</summary>
    /// <returns>False for the leader and for the dead.</returns>
    public bool ChangeActiveSquadMember(int newIndex)
    {
        if (newIndex == activeSquadIndex || !IsSquadIndexAlive(newIndex))
            return false;

        GetActiveSquadMember().Alive?.AiBrain.Alive?.IsPlayerControlled = false;
        activeSquadIndex = newIndex;
        EnableSquadMember(newIndex, true);
        GetActiveSquadMember().Alive?.AiBrain.Alive?.IsPlayerControlled = true;
        AIBrainManager.MainPlayer = GetActiveSquadMember().Alive?.Host;
        HUD_UI2D.UpdateInUse();
        return true;
    }

    /// <summary>Hands the lead to the next who lives.</summary>
    /// <returns>False if there is none.</returns>
    public bool GetNextActiveSquadMember()
    {
        for (var ahead = 1; ahead < MaxSquadMembers; ahead++)
        {
            if (ChangeActiveSquadMember((activeSquadIndex + ahead) % MaxSquadMembers))
                return true;
        }

        return false;
    }

    public bool IsSquadCreated() => SquadSpawners.Count > 0;

    /// <param name="healthCheck">Asks the members, who know it before their slots do.</param>
    public bool IsSquadDead(bool healthCheck) => IsSquadCreated() && !(healthCheck
        ? squadControllers.Exists(static member => member != null && member.IsActive() && !member.IsDead())
        : squadAlive.Contains(true));

    public bool IsSquadIndexAlive(int index) => (uint)index < MaxSquadMembers && squadAlive[index];

    public void SetSquadIndexAlive(int index, bool alive)
    {
        if ((uint)index < MaxSquadMembers)
            squadAlive[index] = alive;
    }

    public bool IsSquadAlive(string metaID) => IsSquadIndexAlive(GetSquadIdx(metaID));

    /// <param name="squadBaseID">The start of the member's friendly id.</param>
    public bool IsSquadIDDead(string squadBaseID)
    {
        for (var slot = 0; slot < squadControllers.Count; slot++)
        {
            if (GetSquadController(slot).Alive?.MetaCard?.FID.HasPrefix(squadBaseID) == true)
                return !squadAlive[slot];
        }

        return false;
    }

    public bool IsSquadActive(string metaID) =>
        metaID == SquadActiveOverride.ID || GetActiveSquadMember().Alive?.MetaCard?.IID.ID == metaID;

    public bool IsSquadActiveAndSkilled(string metaID) =>
        metaID == SquadActiveOverride.ID || (IsSquadActive(metaID) && IsSkilled(GetActiveSquadMember()));

    public bool IsSquadAliveAndSkilled(string metaID) =>
        OverrideAliveSkills || (IsSquadAlive(metaID) && IsSkilled(GetSquadController(metaID)));

    /// <summary>The health that members can pool.</summary>
    public Health GetHealthComponent() => Host.GetOrAdd<Health>();

    /// <returns>From 0 to 1.</returns>
    public float GetSquadHealthPercent() => GetHealthComponent().NormalisedHealth();

    public void ModifyHealthPercent(float incPercent) =>
        GetHealthComponent().IncrementHealth(GetHealthComponent().MaxHealth * incPercent / 100);

    /// <returns>From 0 to 100; 100 for a card that is not in the squad.</returns>
    public float GetSquadMemberHealthPercent(string metaID) => GetSquadIdx(metaID) switch
    {
        < 0 => 100,
        var slot when !squadAlive[slot] => 0,
        var slot => (squadControllers[slot].Get<Health>().Alive?.NormalisedHealth() ?? 1) * 100,
    };

    public void SetSlowMoAllowed(bool allowed) => slowMoAllowed = allowed;

    public bool GetSlowMoAllowed() => slowMoAllowed;

    public void SetMechStartup(bool starting) => mechStartup = starting;

    public bool GetMechStartup() => mechStartup;

    public bool GetForceKillSquad() => forceKillSquad;

    static PlayerBaseSpawn? SpawnPointOf(int slot) => LevelComponents.Instance.Alive?.PlayerSpawners
        .FirstOrDefault(spawn => spawn != null && (int)spawn.InitialReservationId == slot + 1);

    static bool IsSkilled(EnemyBaseController? member)
    {
        if (member == null)
            return false;

        member.DamageHandlerRef?.OwnerFID = member.MetaCard?.FID ?? "";
        var building = DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: true);
        return BuffManager.Instance.ModifyStat(
            0, BuffManager.DisableSquadBuffsHash, member.DamageHandlerRef, building: building) <= SkillsDisabledAbove;
    }
}
