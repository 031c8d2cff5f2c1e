/*
 * Runs the screen shown after a mission. Show clears what an earlier showing left, sets the
 * timelines to their waiting state, loads the chest, works out the rewards and fills the totals,
 * then builds the list of stages and starts the routine that plays them. The stages reach back
 * into this class for stars, counting time, sound and the chest. OnStep turns touches and keys
 * into flags that the stage loop and the last stage read. SequenceComplete turns true once the
 * last stage has ended.
 */
using ChestType = Dravon.ModalCardRewardDialog.ChestType;

namespace Dravon;

/// <summary>The screen that closes every mission: caption, stars, damage, loot, and the button to go on.</summary>
public sealed partial class HUD_MissionComplete : HUD_ElementBase
{
    /// <summary>The chest, which is loaded with the island.</summary>
    public const string Hud0AssetKey = "HUD0",
        Hud0AssetValue = "PF:Assets/Content/Base/Interface/Environment/Prefabs/PF_HUD_VictoryCrate.prefab";

    const string CountingSound = "Hud/Resource/Increment_Item_Loop";
    const float OpeningPause = 0.5f;

    public TimelineController TimelineWinLose = null!, TimelineStars = null!, TimelineTotalDamage = null!;
    public TimelineController TimelineAllRewards = null!, TimelineBlueButton = null!;
    public UIGrid UiGrid_WinText = null!, UiGrid_LooseText = null!;
    public UITextBlock UiTextBlock_win = null!, UiTextBlock_lose = null!, UiTextBlock_why = null!, UiTextBlock_advice = null!,
        UiTextBlock_totalDamagePercent = null!, UiTextBlock_noLoot = null!, UiTextBlock_noGoods = null!, UiTextBlock_damageTitle = null!,
        UiTextBlock_bossHealth = null!;
    public UIStackPanel UiStackPanel_resourceItems = null!;
    public UIGrid UiGrid_totals = null!, UiGrid_boss = null!;
    public UIImage UiImage_bossHealth = null!;
    public UIButton UiButton_continue = null!;

    /// <summary>The templates of the rows.</summary>
    public SceneObject ResourceItem_commodityGold = null!, ResourceItem_commodityOil = null!,
        ResourceItem_commodityElixir = null!, ResourceItem_commodityTrophy = null!;

    public SceneObject Totals_commodityGold = null!, Totals_commodityOil = null!,
        Totals_commodityElixir = null!, Totals_commodityTrophy = null!;

    public List<CommodityEffectInfo> CommodityCollectFX = [];

    /// <summary>How fast amounts count up, within the two times.</summary>
    public float ScorePerSecond = 2500, MinScoreTime = 1, MaxScoreTime = 2.5f;

    static HUD_MissionComplete? instance;

    readonly XUIButton xUIButton_continue = new();
    List<MCStage> stageList = [];
    SceneObject? chest, particlePositioner;
    TimelineController? chestTimelineController;
    SceneObject chestPositionerProxy = null!;
    Camera hudCameraUI = null!, hudCamera3D = null!;
    /// <summary>
    /// The last stage sets awaitsContinue, and Release clears it. The button raises
    /// continuePressed, and the last stage uses it up. mouseButtonState is written anew each step
    /// and read by the stage loop as a tap.
    /// </summary>
    bool awaitsContinue, continuePressed, mouseButtonState;
    /// <summary>
    /// How many counts want the sound at the moment. The first one starts it and the last one stops
    /// it, so counts may overlap.
    /// </summary>
    int collectFXRefs;

    /// <summary>
    /// The screen found last is kept while it is alive. After that the search takes the last one
    /// that has a parent, and gives null if there is none.
    /// </summary>
    public static HUD_MissionComplete? Instance => instance = instance.Alive
        ?? SceneObject.All<HUD_MissionComplete>().LastOrDefault(screen => screen.Transform.Parent != null);

    /// <summary>The player has seen all of it.</summary>
    [Runtime]
    public bool SequenceComplete { get; set; }

    protected override void OnCreated()
    {
        hudCameraUI = Host.Need<Camera>("Camera:MissionComplete");
        hudCamera3D = Host.Need<Camera>("Camera:3DStars");
        chestPositionerProxy = new SceneObject("ChestPositionerProxy", typeof(ParticlePositionAttractor));
        chestPositionerProxy.Transform.SetParent(Transform);
        xUIButton_continue.Bind(UiButton_continue, _ => continuePressed = true, XUIButton.StateType.AnimateBorderColours);
        xUIButton_continue.InstallEventHandlers();
    }

    /// <summary>Either key does as a tap, and then as the one button.</summary>
    protected override void OnStep()
    {
        var keyPressed = Input.BackPressed || Input.YesPressed;
        mouseButtonState = InputManager.TouchBegan(0) || keyPressed;
        // Before the last stage a key only skips, as a tap does. Once the button is awaited, the
        // key goes through the button as well.
        if (keyPressed && awaitsContinue)
            UiButton_continue.OnRelease(default);
    }

    /// <summary>
    /// Release runs for hiding and for showing, so a second call to show never meets old routines,
    /// stages or a second chest.
    /// </summary>
    public override void Show(bool bShow)
    {
        IsShowing = bShow;
        Release();
        if (!bShow)
            return;

        SequenceComplete = false;

        // The screen is drawn once before its timelines take their first step.
        TimelineController[] timelines =
            [TimelineWinLose, TimelineStars, TimelineTotalDamage, TimelineAllRewards, TimelineBlueButton];
        foreach (var timeline in timelines)
            timeline.PlayRange("Waiting", forceUpdate: true);

        // The chest has to exist before EnableRewardChest below can choose its look.
        InitialiseHUD();
        // With no previous mission an empty one is used, so the steps below need no null checks.
        var (win, mission) = (MissionManager.MissionWin(), MissionManager.PreviousMissionInstance ?? new());
        var rewards = MissionRewards.BuildResourceRewards(mission, win);
        ShowStars(0);
        // Called before the stages run, so the totals start at what the player had without these
        // rewards.
        UpdateCommodityValues(rewards);
        var missing = rewards.WhyGoodsAreMissing(mission, win);
        ShowWhyGoodsAreMissing(missing, besideRewards: rewards.Any);
        if (rewards.HasGoods || (rewards.Any && missing == null))
            EnableRewardChest(MissionRewards.ResolveRewardChestType(mission));
        stageList = BuildHUDStages(mission, win, rewards);
        Run(UpdateStages_Async());
    }

    /// <returns>Per cent, and half stars, which only a victory brings.</returns>
    public static (int Damage, int Stars) CalculateDamageAndStars(MissionInstance mission)
    {
        var damage = MissionManager.CalculateDamagePercentMissionEnd(mission.IslandCards);
        if (!MissionManager.MissionWin())
            return (damage, 0);
        // Missions outside PvP and the local base test derive their stars from the damage alone.
        // The others ask the island's cards, which must not be null there, about the path from the
        // pier that was used.
        if (!mission.IsPVPMission && !mission.IsLocalBaseTestMission)
            return (damage, MissionManager.DamageToStars(damage));

        var builder = LevelBuilder.Instance;
        var pier = builder.PierRawIndex(builder.Route?.CurrentRoute?.PierID ?? -1, forceRemap: true);
        // The range is in half stars, so 6 is three whole ones.
        return (damage, Math.Clamp(mission.IslandCards!.PathStars(pier), 0, 6));
    }

    /// <summary>
    /// A hurt boss replaces both star stages, and counts only without a victory. The rewards get a
    /// stage only if some amount is not zero; the same test, reversed, tells the stage before it to
    /// keep its panel on the screen.
    /// </summary>
    List<MCStage> BuildHUDStages(MissionInstance mission, bool win, MissionRewards rewards)
    {
        var (damage, stars) = CalculateDamageAndStars(mission);
        var bossIsHurt = !win && mission.BossIsHurt;
        return
        [
            new MCStage_WinLoseText(this, win, bossIsHurt, MissionManager.Instance.ExitReason),
            .. bossIsHurt
                ? (MCStage[])[new MCStage_HurtBoss(this, mission, holdOnCompletion: !rewards.Any)]
                : [
                    new MCStage_EmptyStars(this),
                    new MCStage_StarsAndDamage(this, stars, damage, holdOnCompletion: !rewards.Any),
                ],
            .. rewards.Any ? (MCStage[])[new MCStage_Rewards(this, rewards)] : [],
            new MCStage_BlueButton(this, win),
        ];
    }

    /// <summary>A tap ends the stage, and all that follow until one refuses.</summary>
    Steps UpdateStages_Async()
    {
        yield return Wait.Seconds(OpeningPause);
        var forceSkip = false;
        foreach (var stage in stageList)
        {
            // Start runs even for a stage that the same tap will skip, so ForceSkip can rely on
            // what Start set up.
            stage.Start();
            while (!stage.StageComplete)
            {
                // ForceSkip is called only after a tap, and its answer decides whether the tap
                // lives on. A tap on the caption skips it, then the stars and the damage within
                // the same frame; the button stage answers false, which clears the flag, and its
                // Update runs as usual.
                forceSkip = (forceSkip || mouseButtonState) && stage.ForceSkip();
                if (forceSkip)
                    break;

                stage.Update();
                yield return Wait.EndOfFrame;
            }
        }

        SequenceComplete = true;
    }

    void Release()
    {
        // The routines stop first, so none goes on with a stage or chest that is taken down below.
        StopAll();
        awaitsContinue = false;
        foreach (var stage in stageList)
            stage.Release();
        stageList = [];
        Destroy(chest);
        // Several counts may have been cut off. Draining them all makes sure that the sound stops
        // and the next showing starts from zero.
        while (collectFXRefs > 0)
            StopCollectFX();
    }

    void ShowStars(int halves)
    {
        foreach (var (place, name) in ((string[])["Left", "Centre", "Right"]).Index())
        {
            // Each star takes two halves from what the places to its left leave over. With 3
            // halves the left one gets 3 and is full, the centre gets 1 and is half, the right
            // gets -1 and is empty.
            var (star, own) = (Host.Need($"MET_VictoryStar_{name}"), halves - 2 * place);
            star.Need("MET_VictoryStar_Full").Active = own >= 2;
            star.Need("MET_VictoryStar_HalfFull").Active = star.Need("MET_VictoryStar_HalfEmpty").Active = own == 1;
            star.Need("MET_VictoryStar_Empty").Active = own <= 0;
        }
    }

    (SceneObject Row, SceneObject Total) PartsOf(string commodity) => commodity switch
    {
        Commodities.Gold => (ResourceItem_commodityGold, Totals_commodityGold),
        Commodities.Oil => (ResourceItem_commodityOil, Totals_commodityOil),
        Commodities.Elixir => (ResourceItem_commodityElixir, Totals_commodityElixir),
        _ => (ResourceItem_commodityTrophy, Totals_commodityTrophy),
    };

    /// <summary>The totals show what the player has, less what has still to be counted.</summary>
    void UpdateCommodityValues(MissionRewards uncounted)
    {
        var profile = ProfileManager.Instance;
        foreach (var commodity in MissionRewards.Shown)
        {
            // The profile already holds the rewards: 5000 gold with 800 of it just won starts at
            // 4200, and the count can bring it back to 5000.
            var (total, amount) = (PartsOf(commodity).Total, profile.Commodity(commodity) - uncounted.Total(commodity));
            if (commodity != Commodities.Trophy)
            {
                // The capacity is the sum over the player's building cards; a card without a
                // definition, or without room for this commodity, adds 0. Without capacity the bar
                // stays empty instead of dividing by zero. Trophies need no store and skip this.
                var capacity = profile.BuildingCards.Sum(card => CardDefinitionManager.Instance
                    .CardDefinition<BuildingCardDefinition>(card.FID)?.GetStorageCapacities().GetValueOrDefault(commodity) ?? 0);
                total.Need<UIImage>("Image:Fill").FillAmount = capacity > 0 ? Maths.Clamp01((float)amount / capacity) : 0;
            }

            total.Need<UITextBlock>("TextBlock:Amount").Text = MenuMode_Helpers.FormatNumber(Math.Max(0, amount));
        }
    }

    /// <param name="reason">The key of a text; null if none are.</param>
    /// <param name="besideRewards">In place of the totals, since the panel with the damage goes.</param>
    void ShowWhyGoodsAreMissing(string? reason, bool besideRewards)
    {
        // One of the three is shown: the totals if there is no reason, noLoot if there is a reason
        // but no rewards, noGoods if there are both.
        UiTextBlock_noLoot.SetShown(reason != null && !besideRewards);
        UiTextBlock_noGoods.SetShown(reason != null && besideRewards);
        UiGrid_totals.SetShown(reason == null);
        UiTextBlock_noLoot.Text = UiTextBlock_noGoods.Text = reason == null ? "" : TextManager.Msg(reason);
    }

    void InitialiseHUD()
    {
        chest = GameAssetManager.Instance.GetAssetFactory(Hud0AssetValue)?.Instantiate()?.GameObject;
        if (chest != null)
            Helper.SetParentLocal(chest, Host.Need("ChestPosition").Transform);

        // With the chest, which no camera would see otherwise.
        hudCamera3D.Transform.Parent!.Host.SetLayer((int)Layers.User_UI3D, below: true);
        // Tested a second time because the layer above has to be set with or without a chest.
        if (chest == null)
            return;

        chest.Transform.LocalPosition = Vector3.Zero;
        (chestTimelineController, particlePositioner) = (chest.Get<TimelineController>(), chest.Need("ParticleAttractor"));
        PlayChest("Default");
    }

    void EnableRewardChest(ChestType shown)
    {
        // One variant is switched on and the others off. A missing chest or variant is passed
        // over.
        foreach (var type in Enum.GetValues<ChestType>())
            chest.Alive?.Below($"HUD_RewardsChest_{type}").Alive?.Active = type == shown;
    }

    /// <returns>False if there is no such range to wait for.</returns>
    bool PlayChest(string range) => chestTimelineController.Alive?.PlayRange(range) == true;

    /// <summary>The goods fly in the interface, the chest stands before another camera.</summary>
    void UpdateChestPositionProxy()
    {
        if (particlePositioner != null)
        {
            // The point goes through the viewport, which both cameras share as a measure: a chest
            // in the middle of the 3D view puts the proxy in the middle of the interface's view.
            chestPositionerProxy.Transform.Position =
                hudCameraUI.ViewportToWorld(hudCamera3D.WorldToViewport(particlePositioner.Transform.Position));
        }
    }

    /// <summary>
    /// With the default values, 5000 takes 2 seconds, 500 is raised to the minimum of 1, and 10000
    /// is held to 2.5.
    /// </summary>
    float CountingTime(float score) => Maths.Clamp(score / ScorePerSecond, MinScoreTime, MaxScoreTime);

    /// <summary>
    /// Each call needs its StopCollectFX, or the loop plays until Release.
    /// </summary>
    void PlayCollectFX()
    {
        if (collectFXRefs++ == 0)
            Audio.Post(CountingSound);
    }

    void StopCollectFX()
    {
        // A call too many is ignored, so a stage may call this when skipped before its count
        // began.
        if (collectFXRefs > 0 && --collectFXRefs == 0)
            Audio.Post(CountingSound, action: AudioAction.Stop);
    }
}
