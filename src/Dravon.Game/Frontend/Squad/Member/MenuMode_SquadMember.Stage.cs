namespace Dravon;

// The boathouse and its three stages: the previous member, the current one and the next. Only these three and what
// they fire are in memory; a swipe hands the far viewer round to the other side.
public partial class MenuMode_SquadMember
{
    const int Slots = 3, CentreSlot = 1;
    const float CentreX = 0.14f, CharacterSpacing = 3.5f, TestFireSpacing = 10;

    /// <summary>
    /// For <see cref="characterLoading"/>: the first counts down, the second holds until a member shows.
    /// </summary>
    const float SettleSeconds = 0.1f, UntilShown = 999;

    readonly CharacterViewer[] characterViewer = new CharacterViewer[Slots];
    readonly SceneObject[] characterStages = new SceneObject[Slots];
    readonly Transform[] characterShadow = new Transform[Slots];
    readonly List<Scenery> environment = [];
    readonly List<Routine> stageLoads = [];
    Scenery? floor;
    Transform gymBench = null!;
    SceneObject promotionScene = null!;

    /// <summary>Who holds the weight.</summary>
    CharacterViewer? lifter;

    int characterIsShowing;
    float characterLoading;
    bool projectilesLoaded = true;

    /// <summary>The slot of a member who is being promoted, or -1.</summary>
    int showingPromotion;

    protected bool EnvironmentIsShowing { get; private set; }

    protected static float GripOf(MetaCard card) =>
        WeaponDatabase.GetWeaponByID(card.Weapon)?.GetWeaponAnimIndex() ?? 0;

    protected virtual CharacterViewer? GetCharacterViewer(int num) => characterViewer[CentreSlot];

    protected virtual Steps LoadEnvironment()
    {
        if (floor != null)
            yield break;

        var interior = AddScenery("EnvironmentInterior", "PF_INT_InteriorCharacterScreen");
        yield return Wait.For(interior.Load());
        interior.Show(true);
        floor = AddScenery("Floor_CharacterSelect", "PF_INT_FloorCharacterSelect");
        yield return Wait.For(floor.Load());
    }

    /// <summary>It is released with the screen.</summary>
    protected Scenery AddScenery(string parent, string template)
    {
        environment.Add(new(UiScene.Need(parent), template));
        return environment[^1];
    }

    /// <summary>Runs a load that must not outlast the visit.</summary>
    protected void StartLoad(Steps load)
    {
        stageLoads.RemoveAll(static routine => !routine.Running);
        stageLoads.Add(MenuController.Instance.StartCoroutine(load));
    }

    /// <summary>Replaces the projectiles in memory. The pools of those that stay are kept.</summary>
    protected Steps LoadProjectilesAsync(params string?[] weaponIDs)
    {
        while (!projectilesLoaded)
            yield return Wait.Frame;

        var before = ProjectileTemplates();
        projectilesLoaded = false;
        try
        {
            yield return Wait.For(characterViewer[CentreSlot].LoadProjectiles([.. weaponIDs.OfType<string>()]));
        }
        finally
        {
            projectilesLoaded = true;
        }

        foreach (var template in before.Except(ProjectileTemplates()))
            SceneManager.ObjectPools!.EmptyPool(template, remove: true);

        static List<SceneObject> ProjectileTemplates() =>
            ProjectileManager.Instance.ProjectileAssets?.AssetRefArray
                .Select(asset => asset.Asset).OfType<SceneObject>().ToList() ?? [];
    }

    protected virtual void UpdateStreaming()
    {
        PopulateSquadMemberDetails(promoted: false);
        if (characterLoading > 0 || swipeBasePosition == 0)
            return;

        ForgetGeneralBuffArrow();
        var way = Math.Sign(swipeBasePosition);
        var (near, far) = (CentreSlot - way, CentreSlot + way);
        Vacate(near);
        (characterViewer[near], characterViewer[CentreSlot], characterViewer[far]) =
            (characterViewer[CentreSlot], characterViewer[far], characterViewer[near]);
        for (var slot = 0; slot < Slots; slot++)
            characterViewer[slot].StagePosition = characterStages[slot];

        (stageOffsetSmooth, swipeBasePosition) = (stageOffsetSmooth - way, swipeBasePosition - way);
        CurrSquadIdx = Neighbour(way);
        showingPromotion = showingPromotion < 0 || showingPromotion == near ? -1 : showingPromotion - way;

        // One promotion runs at a time, but with two cards it stands on both sides, and it may have ended out there.
        if (GetSquadCard(-1) is { } card)
            Pose(characterViewer[CentreSlot], card);

        if (way > 0)
            characterLoading = UntilShown;

        StartLoad(StreamIn(far));
    }

    static int Neighbour(int steps)
    {
        var count = SquadCardList.Count;
        return count == 0 ? 0 : ((CurrSquadIdx + steps) % count + count) % count;
    }

    void BindStage(SceneObject scene)
    {
        for (var slot = 0; slot < Slots; slot++)
        {
            characterViewer[slot] = scene.Need<CharacterViewer>($"CharacterViewer{slot}");
            characterStages[slot] = characterViewer[slot].StagePosition!;
            characterShadow[slot] = scene.Need($"Shadow{slot}").Transform;
        }

        gymBench = scene.Need("GYM_Bench").Transform;
        promotionScene = scene.Need("PromotionScene");
    }

    void ReleaseEnvironment()
    {
        environment.ForEach(piece => piece.Release());
        environment.Clear();
        (floor, EnvironmentIsShowing) = (null, false);
    }

    void ResetStage()
    {
        (characterIsShowing, characterLoading, showingPromotion) = (0, 0, -1);
        ResetSwipe();
        (closeButtonHeld, mouseDragActive, trackingFireToggle, isWhitening) = (false, false, false, false);
    }

    void ClearStage()
    {
        StopLoads();
        for (var slot = 0; slot < Slots; slot++)
            Vacate(slot);

        shakeController.ResetShake();
        floor?.Show(false);
    }

    void StopLoads()
    {
        stageLoads.ForEach(static routine => routine.Stop());
        stageLoads.Clear();
    }

    void Vacate(int slot)
    {
        if (lifter == characterViewer[slot])
            HandWeightTo(null);

        characterViewer[slot].Alive?.Release();
    }

    void FillStage(bool refreshModel)
    {
        if (refreshModel)
            StopLoads();

        characterIsShowing = 0;
        StartLoad(LoadFirstCharacters_Async(refreshModel));
    }

    Steps LoadFirstCharacters_Async(bool refreshModel)
    {
        if (SquadCardList.Count == 0)
            yield break;

        yield return Packaged.Room;
        if (refreshModel)
            yield return Wait.For(LoadProjectiles());

        foreach (var slot in SquadCardList.Count > 1 ? (int[])[CentreSlot, 0, 2] : [CentreSlot])
        {
            yield return Packaged.Room;
            var shown = characterIsShowing;
            ShowCharacter(slot, slot == CentreSlot ? CurrSquadIdx : Neighbour(slot - CentreSlot), refreshModel);
            while (characterIsShowing == shown)
                yield return Wait.EndOfFrame;
        }
    }

    Steps LoadProjectiles() =>
        LoadProjectilesAsync(
            GetSquadCard(-1)?.Weapon, GetSquadCard(Neighbour(1))?.Weapon, GetSquadCard(Neighbour(-1))?.Weapon);

    Steps StreamIn(int slot)
    {
        var (viewer, squadIdx) = (characterViewer[slot], Neighbour(slot - CentreSlot));
        yield return Wait.For(LoadProjectiles());
        ShowCharacter(Array.IndexOf(characterViewer, viewer), squadIdx, refreshModel: true);
    }

    void ShowCharacter(int slot, int squadIdx, bool refreshModel)
    {
        var (viewer, card) = (characterViewer[slot], GetSquadCard(squadIdx));
        if (refreshModel)
            Vacate(slot);

        if (card != null && refreshModel)
            viewer.SpawnCharacter(card, $"viewer{slot}", loadProjectiles: false, _ => Shown());
        else
            Shown();

        void Shown()
        {
            if (card != null)
                Pose(viewer, card);

            (characterIsShowing, characterLoading) = (characterIsShowing + 1, SettleSeconds);
        }
    }

    void Pose(CharacterViewer viewer, MetaCard card)
    {
        var (slot, promoting) = (Array.IndexOf(characterViewer, viewer), card.UnderConstruction());
        if (promoting || showingPromotion == slot)
            showingPromotion = promoting ? slot : -1;

        viewer.SetWeaponPose(GripOf(card), random: 0, callback: null, evo: promoting);
    }

    void UpdateStagePosition()
    {
        var spacing = IsFiring ? TestFireSpacing : CharacterSpacing;
        stageOffsetSmooth += (swipeBasePosition + stageOffset - stageOffsetSmooth) * MathF.Min(5 * Clock.Delta, 0.5f);
        for (var slot = 0; slot < Slots; slot++)
        {
            var (stage, x) = (characterStages[slot].Transform, CentreX - spacing * (slot - stageOffsetSmooth - 1));
            stage.Position = stage.Position with { X = x };
            characterShadow[slot].Position = characterShadow[slot].Position with { X = x };
            characterShadow[slot].Host.Active = characterViewer[slot].EnemyInstance() != null;
            characterViewer[slot].RefreshPosition();
        }

        SetWeightAndBench();
        if (characterLoading is > 0 and < 1)
            characterLoading -= Clock.Delta;
    }

    void SetWeightAndBench()
    {
        promotionScene.Active = showingPromotion >= 0;
        var trainee = showingPromotion >= 0 ? characterViewer[showingPromotion] : null;
        if (trainee != lifter)
            HandWeightTo(trainee.Alive?.EnemyInstance() != null ? trainee : null);

        if (showingPromotion >= 0)
            gymBench.Position = characterStages[showingPromotion].Transform.Position;
    }

    void HandWeightTo(CharacterViewer? viewer)
    {
        lifter.Alive?.RemoveWeight();
        (lifter = viewer).Alive?.AttachWeight();
    }

    /// <summary>A room or a floor, loaded once and put under its place in the scene.</summary>
    protected sealed class Scenery(SceneObject parent, string template)
    {
        const string Folder = "Assets/Content/Base/Environments/Placements/INT_Interiors/";

        AssetRef? asset;

        public SceneObject? Copy { get; private set; }

        /// <summary>It stays hidden until it is shown.</summary>
        public Steps Load()
        {
            yield return asset = AssetManager.LoadAsset($"{Folder}{template}.prefab");
            Copy = Helper.InstanceAsset(parent, asset);
            Copy.Alive?.SetLayer(parent.Layer, below: true);
            Show(false);
        }

        public void Show(bool shown) => Copy.Alive?.Active = shown;

        public void Release()
        {
            EngineObject.Destroy(Copy);
            asset?.UnloadAsset();
            (Copy, asset) = (null, null);
        }
    }
}
