namespace Dravon;

/// <summary>A building on the island, from its card to its rubble.</summary>
/// <remarks>
/// At home it sleeps for good. In a raid it is woken when the squad arrives, and falls when it is beaten.
/// </remarks>
public sealed partial class BuildingController : Script, IMapEditor
{
    /// <summary>What the squad and the camera aim at. It faces the attackers.</summary>
    public SceneObject? FocalPointObject;

    /// <summary>Where the squad stands, facing the building.</summary>
    public SceneObject? SquadPositioner;
    public SceneObject? SpecialAttackPositioner;

    /// <summary>How far the squad may come forward and fall back.</summary>
    public SceneObject? ForwardLimiter, BackLimiter;

    /// <summary>The fight at this building.</summary>
    public ActionScene? ActionScene;
    public BuildingDestructibleGroup? DestructibleGroup;

    /// <summary>What the HUD shows instead of the kills still needed.</summary>
    [RefersTo(NameKind.TextKey)]
    public string OverrideKillRequirementText = "", OverrideKillRequirementText2 = "";
    public bool Invulnerable;

    [Runtime] public bool OnRoute;

    BuildingCardDefinition? buildingCardDefinition;
    bool dirty;
    bool editorActionSceneState;

    public MetaID? BuildingCardMetaID { get; private set; }

    public string? BuildingCardFriendlyID { get; private set; }

    /// <summary>As it was last placed, in sixths.</summary>
    public int Turn { get; set; }

    public string BuildingSubType => GetBuildingCardDefinition()?.BuildingSubType ?? "";

    public bool CanCollapse => GetBuildingCardDefinition()?.CanCollapse() == true;

    public ActionScene? ActiveActionScene => ActionScene;

    static LevelBuilder Builder => LevelBuilder.Instance;

    static IslandCards? ActiveCards => MissionManager.GetIslandCards();

    /// <summary>Its card on the island that is shown.</summary>
    public MetaCard? ActiveCard => ActiveCards?.Card(BuildingCardMetaID);

    bool IsHeadquarters => BuildingSubType == BuildingCardDefinition.BuildingSubTypeHomeBase;

    /// <summary>Called once, while the object is still inactive.</summary>
    public void Initialise(GridCell gridCell, IslandCards islandCards, MetaCard card)
    {
        LinkToCard(card);
        CreateBuildingObjects();
        InitCollapsibleParts();
        RegisterModes();
        SetMode(BuildingMode.Asleep);

        var hitPoints = GetBuildingCardDefinition()?.HitPoints ?? 0;
        buildingHealth = Host.GetOrAdd<Health>();
        buildingHealth.SetFullHealth(hitPoints, hitPoints);
        InitialiseStorage(islandCards, card);
        InitialiseDefenders(card);
        StandDown("loader");
        ShowElement();

        vehicleMode = card.CombinedAttributes().Any(id => id.Contains("attributeVehTank"))
            ? CameraManager.ShooterCamMode.VehicleGround
            : CameraManager.ShooterCamMode.VehicleAir;
        SetDirty();
    }

    protected override void OnStep()
    {
        if (dirty)
        {
            dirty = false;
            Refresh(ActiveCards);
        }

        logicController.UpdateController();
        if (BuildingSubType == BuildingCardDefinition.BuildingSubTypeRewardTemple)
            UpdateRewardTemple();
        else if (BuildingSubType == BuildingCardDefinition.BuildingSubTypePvPCarrier)
            InitialisePvPCarrier();
    }

    protected override void OnLateStep()
    {
        RefreshBoostersIfDue();
        UpdateVisibilityControl();
    }

    public void LinkToCard(MetaCard card) =>
        (BuildingCardMetaID, BuildingCardFriendlyID, buildingCardDefinition) = (card.IID, card.FID, null);

    /// <summary>Whether its card has risen a level since it was put up. In the player's hand it may stay as it is.</summary>
    public bool ShowsFormerLevel(MetaCard card) =>
        card.IID == BuildingCardMetaID && card.FID != BuildingCardFriendlyID && Get<BuildingRelocator>() == null
        && Builder.GetGridCell(card).Alive is { AwaitsBuilding: false } cell && cell.BuildingObj == Host;

    public BuildingCardDefinition? GetBuildingCardDefinition() => buildingCardDefinition ??=
        CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>(BuildingCardFriendlyID);

    /// <summary>The cell of its anchor.</summary>
    public GridCell? GetGridCell(IslandCards? islandCards) =>
        islandCards?.Card(BuildingCardMetaID) is { } card ? Builder.GetGridCell(card.Location) : null;

    /// <summary>Its place, its neighbours or its route have changed; it catches up in its next step.</summary>
    public void SetDirty() => dirty = true;

    public void OnMapEditorCreate() =>
        editorActionSceneState |= ActionScene.Alive is { Enabled: true, Host.ActiveInHierarchy: true };

    public void OnMapEditorEnable()
    {
        if (editorActionSceneState)
            ActionScene.Alive?.Host.Active = true;
    }
}
