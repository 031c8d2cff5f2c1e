namespace Dravon;

/// <summary>Spawns one member of the squad, when it is that member's turn.</summary>
public sealed class PlayerBaseSpawn : EnemyBaseSpawn
{
    /// <summary>The place in the squad; a node without one waits for nobody.</summary>
    public RouteHandler.ReservationId InitialReservationId;

    public bool IsPlayerControlled;
    public GridLocation InitialGridLocation = new(-1, -1);

    /// <summary>The cutscenes that its member can play, by number.</summary>
    public List<TimelineController> CutsceneControllers = [];

    public EnemyBrainSpawn? SidekickSpawner;

    Action<EnemyBaseController>? enemySpawnCallback;

    /// <summary>Arms it for one spawn.</summary>
    public void SetPlayerSpawn() => (SpawnTime, RespawnCount, HasSpawned) = (0.1f, 1, false);

    public void SetSpawnCallback(Action<EnemyBaseController>? callback) => enemySpawnCallback = callback;

    public EnemyBaseController? SidekickController() => SidekickSpawner.Alive?.EnemyController;

    public void EnableSidekickSpawner(bool state) => SidekickSpawner.Alive?.Host.Active = state;

    public override bool LowEditorLOD() => false;

    /// <summary>Letting go of a member would bring the next card of the deck in: the squad's controller decides that.</summary>
    public override void OnEnemyRemoved(EnemyBaseController removed)
    {
    }

    /// <summary>Makes the new character a friend, and the next of the selected cards.</summary>
    public void OnSpawn(EnemyBaseController member, IGameAssetInstance? instance)
    {
        var squad = SquadController.Instance;
        member.InitialiseRouteHandler();
        member.AiBrain.Alive?.IsPlayerControlled = IsPlayerControlled;
        member.IsFriendly = true;
        instance?.Animator.Alive?.ApplyRootMotion = false;
        if (member.Host.Below<Health>().Alive is { } health)
        {
            squad.OverrideAliveSkills = true; // those who have yet to spawn count as alive
            var full = BuffManager.Instance.ModifyStat(health.Value, BuffManager.SquadHPHash, member.DamageHandlerRef);
            squad.OverrideAliveSkills = false;
            health.SetFullHealth(full, full);
        }

        var cards = MissionManager.Instance.SelectedSquadCards;
        if (squad.SquadSpawnCount >= cards.Count)
            return;

        member.OnSpawnSquadMember(cards[squad.SquadSpawnCount++]);
        if (member.SquadCardDefinition is { SidekickDeck.Length: > 0 })
            EnableSidekickSpawner(true);
    }

    protected override void CheckSpawningNewEnemy()
    {
        if (Enemy != null || (SpawnTime -= Clock.Delta) >= 0)
            return;

        if (InitialReservationId != RouteHandler.ReservationId.None
            && (int)InitialReservationId != SquadController.Instance.SquadSpawnCount + 1)
        {
            SpawnTime = 0.01f;
        }
        else if (EnemyManager.Instance.SpawnEnemy(this))
        {
            RespawnCount = MathF.Max(RespawnCount - 1, 0);
            enemySpawnCallback?.Invoke(EnemyController!);
        }
        else
        {
            SpawnTime = Rng.Range(0.1f, 0.15f);
        }
    }
}
