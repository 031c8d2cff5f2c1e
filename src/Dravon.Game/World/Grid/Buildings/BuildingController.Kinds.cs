using static Dravon.Cards.BuildingCardDefinition;

namespace Dravon;

public sealed partial class BuildingController
{
    TimelineController? stateTimeline;

    /// <summary>The timeline by which the carrier and the temple show their state.</summary>
    TimelineController? StateTimeline => stateTimeline = stateTimeline.Alive ?? Host.Below<TimelineController>();

    bool IsArmedTurret =>
        BuildingSubType == BuildingSubTypeTurret && GetBuildingCardDefinition()?.ValidAttributes() != null;

    bool IsMinefield => BuildingCardFriendlyID?.Contains(BuildingCardDefinition.Minefield) == true;

    /// <summary>
    /// Shows a section towards each wall next to it, and a pillar where that section cannot join one.
    /// </summary>
    /// <returns>Whether any piece has changed.</returns>
    public bool InitialiseWall(IslandCards? islandCards)
    {
        TakeDirectDamage = true;
        if (GetGridCell(islandCards).Alive is not { } cell)
            return false;

        var (hasWall, canJoin) = (new bool[Hex.Directions], new bool[Hex.Directions]);
        var walls = Builder.CellSurroundedByStructure(cell, BuildingSubTypeWall, islandCards, hasWall, canJoin);
        if (walls == 1)
            hasWall[(Array.IndexOf(hasWall, true) + 3) % Hex.Directions] = true;
        else if (walls == 0)
            Builder.GetNeighboursPerpendicularToBuilding(cell, BuildingSubTypeHomeBase, islandCards, hasWall);

        var turn = (int)(Transform.EulerAngles.Y / 60 + 0.5f);
        var changed = false;
        foreach (var piece in WallPieces())
        {
            if ((uint)piece.Neighbour >= Hex.Directions)
                continue;

            var direction = (turn + piece.Neighbour) % Hex.Directions;
            var shown = hasWall[direction] && !(piece.IsEndPillar && canJoin[direction]);
            changed |= piece.Host.Active != shown;
            piece.Host.Active = shown;
        }

        return changed;
    }

    public void InitialisePvPCarrier()
    {
        if (StateTimeline.Alive is not { } timeline)
            return;

        var unlocked = Carrier.IsUnlocked;
        KeepPlaying(timeline, timeline.ActiveRange?.Identifier switch
        {
            "Locked" when unlocked => "Unlocking",
            "Unlocking" => "Unlocking",
            _ => unlocked ? "Unlocked" : "Locked",
        });
    }

    /// <summary>Who looks at another's island does not see what waits in its garages.</summary>
    public void InitialiseBunker()
    {
        if (Builder.GetIslandType() != LevelBuilder.IslandType.Local && !RBaseManager.Instance.EnteredRBase)
            StandDown("vehicle");
    }

    public void InitialiseMinefield(IslandCards? islandCards) =>
        ActionScene.Alive?.Host.Below<MineController>().Alive?.Initialise();

    public bool HasSecret => Secret != null;

    /// <summary>What an attacker would not see: mines and vehicles. Their spawners' names begin so.</summary>
    string? Secret => IsMinefield ? "Mine"
        : GetBuildingCardDefinition()?.IsVehicleBunker() == true ? "VehicleSpawner"
        : null;

    /// <summary>Shows or hides the secret.</summary>
    public void ShowForScoutView(bool show)
    {
        foreach (var spawner in Host.AllBelow<EnemyBrainSpawn>())
        {
            if (Secret == null || !spawner.Name.HasPrefix(Secret))
                continue;
            foreach (var enemy in spawner.Host.AllBelow<EnemyBaseController>())
                enemy.Host.Active = show;
        }

        ShowMineWarning(show);
    }

    public void OnTurretFire()
    {
        var missions = MissionManager.Instance;
        var card = MissionManager.ActiveMissionInstance?.IslandCards?.Card(BuildingCardMetaID);
        if (!IsArmedTurret || card == null || !card.CanReArm())
            return;

        var left = missions.GetAbsBuildingAmmoPercent(card.IID) - card.AmmoDrain();
        missions.RegisterAbsBuildingAmmoPercent(card.IID, MathF.Max(0, left));
    }

    public bool TurretCanFire()
    {
        if (!IsArmedTurret)
            return true;
        if (MissionManager.ActiveMissionInstance?.IslandCards is not { } islandCards)
            return false;

        // The first row of mines spends the whole load of a patch, and its gun sows on.
        return islandCards.Card(BuildingCardMetaID) is not { } card
            || IsMinefield
            || !card.CanReArm()
            || MissionManager.Instance.GetAbsBuildingAmmoPercent(card.IID) > 0;
    }

    static void KeepPlaying(TimelineController timeline, string range)
    {
        if (timeline.ActiveRange?.Identifier != range)
            timeline.PlayRange(range);
    }

    void Refresh(IslandCards? islandCards)
    {
        if (BuildingSubType == BuildingSubTypeWall && InitialiseWall(islandCards))
            DestructibleGroup.Alive?.Initialise();
        else if (BuildingSubType == BuildingSubTypeBunker)
            InitialiseBunker();
        else if (IsMinefield && !MineController.GetMineArmedStatus(this, islandCards).Visible)
            ShowMineWarning(false);

        ForceRefreshAllBoosters();
    }

    /// <summary>Defenders of a deck of this kind are met only in a raid.</summary>
    void StandDown(string deck)
    {
        if (!Builder.IsEditorLevel())
            return;

        foreach (var spawn in Host.AllBelow<EnemyBaseSpawn>())
        {
            if (spawn.EnemyDeck.Contains(deck))
                spawn.Host.Active = false;
        }
    }

    /// <summary>The sign and the mines that belong to a patch's model are for its owner's eyes.</summary>
    void ShowMineWarning(bool show)
    {
        if (IsMinefield)
            mainIntactObj.Alive?.Below("Far").Alive?.Active = show;
    }

    WallSectionMarker[] WallPieces() => mainIntactObj.Alive?.AllBelow<WallSectionMarker>() ?? [];

    void UpdateRewardTemple()
    {
        if (StateTimeline.Alive is not { } timeline)
            return;

        var giftWaits = MapEditorManager.Instance.MapEditorEnabled && RewardManager.TempleGiftWaits;
        KeepPlaying(timeline, giftWaits ? "ON" : "OFF");
    }
}
