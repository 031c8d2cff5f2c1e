namespace Dravon;

public sealed partial class BuildingController
{
    enum ResourceEffect
    {
        Small,
        Large,
        Explode,
    }

    public const float BuildingDeadHealth = 0.01f;

    /// <summary>A hit that takes more than this share of the health spills more.</summary>
    const float LargeHitShare = 0.3f;

    /// <summary>It is beaten by hits on itself, not by the number of its defenders that fall.</summary>
    public bool TakeDirectDamage;

    /// <summary>What the building loses with each defender.</summary>
    readonly HitInfo defenderFell = new();

    Health? buildingHealth;
    TintChildMaterials? hitTint;
    StorageLevel[] storageLevels = [];
    float resourceNormalisedAmount;

    /// <summary>From the names of the template's spawners to the decks of the data.</summary>
    Dictionary<string, string> enemyDeckMap = [];

    /// <summary>Those who must fall before it does. The guns of a headquarters need not.</summary>
    public DefenderCount Defenders { get; } = new();

    static GameResourceHolder? Resources => GameResourceHolder.Instance;

    static HUD_UI2D? Hud => HUD_UI2D.Registered;

    public Health? GetBuildingHealth() => buildingHealth;

    public float GetCurrentHealth() => buildingHealth.Alive?.GetHealth() ?? 0;

    public float GetNormalisedHealth() => MathF.Min(1, buildingHealth.Alive?.NormalisedHealth() ?? 0);

    /// <param name="maximum">0 to keep the one it has.</param>
    public void SetHealth(float current, float maximum)
    {
        buildingHealth.Alive?.SetHealth(current);
        if (maximum > 0)
            buildingHealth.Alive?.MaxHealth = maximum;
    }

    public bool IsBuildingDead() => GetCurrentHealth() <= BuildingDeadHealth || ActionScene.Alive is { Complete: true };

    public bool IsBuildingAttackable() =>
        !Destroyed
        && GetBuildingCardDefinition()?.Attackable() is not (null or Attackable.None)
        && ActiveCard?.IsEmptyVehicleBunker() != true;

    /// <summary>A hit on one of its defenders, which only a building that takes direct damage feels.</summary>
    public void TryApplyDamage(HitInfo hit, bool applyToDestructibles, bool spawnHitFX)
    {
        if (TakeDirectDamage)
            DoApplyDamage(hit, applyToDestructibles: false, spawnHitFX);
    }

    public void DoApplyDamage(HitInfo hit, bool applyToDestructibles, bool spawnHitFX)
    {
        if (LevelController.LevelExiting || buildingHealth == null || BuildingCardMetaID == null
            || !IsBuildingAttackable())
            return;

        if (TakeDirectDamage || !spawnHitFX)
            buildingHealth.SetDamage(hit.GetHitDamage());

        MissionManager.Instance.RegisterBuildingHit(
            BuildingCardMetaID, buildingHealth.MaxHealth, buildingHealth.GetHealth(),
            hit.AttackerDamageElementString());
        foreach (var storage in storageLevels)
            storage.SetNormalisedLevel(GetNormalisedHealth() * resourceNormalisedAmount);

        if (!TakeDirectDamage)
            return;

        buildingHealth.ShowHealthBar();
        SpawnHitEffect(hit, buildingHealth.MaxHealth);
        TintChildMaterials.ResetHighlighting();
        if (hit.AttackerIsPlayer())
            hitTint.Alive?.FlashMe(TintChildMaterials.SoftFlash);
    }

    /// <summary>Spills some of what a mine or a store holds.</summary>
    public void SpawnHitEffect(HitInfo hit, float maxHealth) => ShowResourceEffect(
        hit.GetHitDamage() / maxHealth > LargeHitShare ? ResourceEffect.Large : ResourceEffect.Small, hit.HitPoint);

    /// <summary>One of its defenders has fallen.</summary>
    public void OnEnemyDeath(EnemyBaseController? enemy)
    {
        var hired = enemy.Alive?.AiBrain.Alive?.EnemyCard?.AttributeFID is { Length: > 0 };
        if (!IsHeadquarters || hired
            || (enemy.Alive?.AiBrain.Alive?.SpawnNode.Alive is EnemyBrainSpawn node && node.Get<ActionElement>() != null))
            Defenders.Fall();

        // Troops that the owner has hired are no part of the building's health, nor is the crew before the chief.
        var crew = IsHeadquarters && enemy.Alive?.IsBoss() == false;
        if (hired || crew || TakeDirectDamage || buildingHealth == null)
            return;

        // The last kill takes what rounding has left over too: nobody waits for one more.
        var (share, left) = (
            buildingHealth.MaxHealth / (IsHeadquarters ? 1 : Math.Max(Defenders.AtFirst, 1)), buildingHealth.GetHealth());
        LoseHealth(left < share * 1.01f ? left : share);
    }

    void LoseHealth(float amount)
    {
        defenderFell.Blank();
        defenderFell.Damage = amount;
        DoApplyDamage(defenderFell, applyToDestructibles: false, spawnHitFX: false);
    }

    /// <summary>Its own, and those that belong to no building.</summary>
    public void KillActiveEnemies()
    {
        EnemyManager.Instance.KillAllActiveEnemiesByBuilding(this);
        EnemyManager.Instance.KillAllActiveEnemiesByBuilding(null);
    }

    public void UnparentActiveEnemies()
    {
        EnemyManager.Instance.UnparentActiveEnemiesByBuilding(this);
        EnemyManager.Instance.UnparentActiveEnemiesByBuilding(null);
    }

    public void BindSpawners(MetaCard card, Dictionary<string, string> deckMap)
    {
        BindSpawnersToEnemyDecks(card, deckMap);
        Get<SpawnGroupController>().Alive?.AttachToBuilding(this);
        if (MissionManager.ActiveMissionInstance?.MissionDecks is not { } decks)
            return;

        // A stage without defenders would last as long as its nodes wait for their turns.
        foreach (var spawn in Host.AllBelow<EnemyBaseSpawn>())
        {
            if (decks.GetEnemyDeckSize(spawn.EnemyDeck) == 0)
                spawn.SpawnTime = 0;
        }
    }

    /// <summary>Those who must fall for so much health; at a headquarters hired troops, crew, and its chief or machine.</summary>
    int CountDefenders(MetaCard? card, float health)
    {
        if (card == null || MissionManager.ActiveMissionInstance?.MissionDecks is not { } decks)
            return 0;
        if (!IsHeadquarters)
            return card.CalculateCompletionKills(health, enemyDeckMap, decks);

        var crew = Host.AllBelow<EnemyBrainSpawn>()
            .Count(node => node.Get<ActionElement>() != null && decks.GetEnemyDeckSize(node.EnemyDeck) > 0);
        return crew + Host.AllBelow<SpawnLocator>().Select(post => post.EnemyDeck).Distinct().Sum(decks.GetEnemyDeckSize);
    }

    /// <summary>Points the spawners at this card's own decks, and switches off those that have none.</summary>
    void BindSpawnersToEnemyDecks(MetaCard card, Dictionary<string, string> deckMap)
    {
        foreach (var spawn in Host.AllBelow<EnemyBaseSpawn>())
        {
            spawn.BuildingOwner = this;
            if (spawn.EnemyDeck.Length == 0)
                continue;

            if (BuildingCardDefinition.DataDeckName(spawn.EnemyDeck, deckMap) is { Length: > 0 } deck)
                spawn.EnemyDeck = card.TargetEnemyDeckName(deck);
            else
                spawn.Host.Active = false;
        }

        foreach (var locator in Host.AllBelow<SpawnLocator>())
        {
            var deck = BuildingCardDefinition.DataDeckName(locator.EnemyDeck, deckMap);
            if (deck.Length == 0)
                deck = BuildingCardDefinition.Definition(card)?.DataDeckName(locator.EnemyDeck) ?? "";

            if (deck.Length > 0)
                locator.EnemyDeck = card.TargetEnemyDeckName(deck);
            if (deck.Length == 0 || deck.Contains("NONE"))
                locator.Host.Active = false;
        }
    }

    void InitialiseDefenders(MetaCard card)
    {
        enemyDeckMap = EnemyDeckManager.Instance.BuildInstanceDeckMap(card);
        BindSpawners(card, enemyDeckMap);
        Defenders.Begin(CountDefenders(card, GetCurrentHealth()));
    }

    void InitialiseStorage(IslandCards islandCards, MetaCard card)
    {
        resourceNormalisedAmount = MathF.Min(1, islandCards.NormalisedBuildingResourceQuantity(card.FID));
        storageLevels = Host.AllBelow<StorageLevel>();
        foreach (var storage in storageLevels)
        {
            storage.SetDynamicUpdate(islandCards.GetAssetLOD() == 0);
            storage.SetNormalisedLevel(resourceNormalisedAmount);
        }
    }

    void ShowResourceEffect(ResourceEffect effect, Vector3 position)
    {
        if (GetBuildingCardDefinition() is { } definition && definition.IsResourceBuilding()
            && definition.ResolveHitFXKey((int)effect) is { Length: > 0 } key)
            Pooled.Show(Resources.Alive?.GetBuildingRewardPrefab(key), position);
    }
}
