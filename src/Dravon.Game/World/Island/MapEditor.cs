namespace Dravon;

/// <summary>Buys new land for the player's deeds, and shows how its wilderness sinks away.</summary>
public sealed class MapEditor : LogicController
{
    public enum Mode { Inactive, RevealIslandSegment }

    const int NoReward = -1;

    static readonly Vector3 FirstCameraPosition = new(6.73f, 130, -230);
    static readonly Quaternion HalfTurn = Quaternion.Euler(0, 180, 0);

    /// <summary>From the timeline's "Pier" to the pier's own origin.</summary>
    static readonly Vector3 PierPivot = new(-0.12f, -0.34f, -7);

    /// <summary>Bought and not shown yet; the first is being revealed.</summary>
    readonly List<int> segmentsToUnlock = [];

    bool buyingIslandSegments, collapsingIslandSegments;

    /// <summary>The cards with which land was last asked for, or not had. Trying again needs others.</summary>
    CardsWatch triedCards;

    SceneObject? collapseTimelineObj;
    TimelineController? collapseTimeline;
    SceneObject? blockerGuide, pierGuide, movedPier;
    IslandCoverPivot? coverPivot;
    Vector3 originalPierPos;
    Quaternion originalPierRot = Quaternion.Identity;

    static LevelBuilder Builder => LevelBuilder.Instance;
    static MapEditorManager Editor => MapEditorManager.Instance;

    protected override void OnCreated()
    {
        if (UIGame.Instance.Alive?.Camera3D.Alive is { } camera)
            (camera.Transform.Position, camera.Transform.EulerAngles) = (FirstCameraPosition, new Vector3(45, 0, 0));

        RegisterLogicMode((int)Mode.Inactive, null, null);
        RegisterLogicMode((int)Mode.RevealIslandSegment, _ => BeginReveal(), UpdateReveal, _ => EndReveal());
    }

    protected override void OnEnabled()
    {
        MapEditorManager.OnEditorEnable(this);
        foreach (var edited in IslandManager.Instance.QuadrantRoot.Alive?.AllBelow<IMapEditor>() ?? [])
            edited.OnMapEditorEnable();
        segmentsToUnlock.Clear();
        triedCards = default;
        HideLargeMessage();
        SetMode(Mode.Inactive);
    }

    protected override void OnDisabled()
    {
        if (!GameLoop.Quitting)
            UIGame.CachedInstance.Alive?.LeaveIsland();
        MapEditorManager.OnEditorDisable();
        if (!GameLoop.Quitting)
            SetMode(Mode.Inactive);
    }

    protected override void OnDestroyed() => MapEditorManager.OnEditorDestroy();

    /// <summary>While it is true, whatever else would take the player's eye waits.</summary>
    public bool IsRevealIslandSegmentActive() => buyingIslandSegments || collapsingIslandSegments;

    /// <summary>May be called in every step: it waits for a quiet moment on the home screen.</summary>
    public void TryBuyIslandSegment()
    {
        if (!IsRevealIslandSegmentActive() && triedCards.Changes()
            && Editor.EditorIslandCards(refresh: true)?.AllSegmentsUnlocked() == false)
            Unasked.Show(Unasked.Turn.Land, BuyLandSegmentsAsync, afterSeconds: 1);
    }

    /// <summary>Opens the land that is being shown at once: the player turns to something else.</summary>
    public void SkipReveal()
    {
        if (collapsingIslandSegments)
            SetMode(Mode.Inactive);
    }

    public void ShowLargeMessage(string line1a, string line1b, string line2a, string line2b)
    {
        var stage = Host.Need<UIGrid>("Grid:Stage");
        MenuMode_Helpers.SetTextBlockText(stage.Host, "TextBlock:Stage", line1a);
        MenuMode_Helpers.SetTextBlockText(stage.Host, "TextBlock:StageValue", line1b);
        MenuMode_Helpers.SetTextBlockText(stage.Host, "TextBlock:StageInfo", line2a);
        MenuMode_Helpers.SetTextBlockText(stage.Host, "TextBlock:StageInfo1", line2b);
        stage.Visibility = UIElement.VisibilityType.Visible;
        stage.Host.SetLayer((int)Layers.User_QORUI, below: true);
        Host.Need<TimelineController>("Timeline:Stage").PlayRange("Stage", forceUpdate: true);
    }

    public void HideLargeMessage() =>
        Host.Below<UIGrid>("Grid:Stage").Alive?.Visibility = UIElement.VisibilityType.Hidden;

    public Vector3 GetHelicopterPosition() =>
        collapseTimelineObj.Alive?.Below("PF_VEH_TPH_01_Active").Alive?.Transform.Position ?? Vector3.Zero;

    /// <param name="rewardID">-1 for all that the pier still lacks.</param>
    public static void PierLootDrop(int pierID, int rewardID, Vector3 createPos) =>
        Builder.CreatePierRewards(initialise: false, pierID, rewardID, createPos);

    void SetMode(Mode mode) => SetLogicMode((int)mode);

    Steps BuyLandSegmentsAsync()
    {
        var profile = ProfileManager.Instance;
        var unlocked = Editor.EditorIslandCards(refresh: true)!.GetSegmentsUnlockedFlags();
        buyingIslandSegments = true;
        foreach (var segment in Builder.PierUnlockOrder().Where(segment => !unlocked[segment]))
        {
            if (profile.Commodity(Commodities.LandDeed) <= 0)
                break;

            var deed = HomeLand.DeedOf(segment);
            if (MetaPurchaseManager.Instance.GetPurchaseItemsByCardID(deed) is [var item, ..])
            {
                var purchase = new ServerWait();
                UIHelper.ShowServerWaitDialog();
                profile.RequestPurchaseItem(item.Id, purchase.Done);
                yield return purchase;
                yield return Wait.For(Builder.LoadObstacles(Editor.EditorIslandCards(refresh: true)!));
                UIHelper.DismissServerWaitDialog();
                if (purchase.Failed)
                    ServerErrorHandler.ProcessServerError();
            }

            // Land is sold in its order, so nothing behind a segment that was not had could be bought either.
            if (!profile.HasCard(deed))
            {
                triedCards.Note();
                break;
            }

            segmentsToUnlock.AddUnique(segment);
        }

        if (Editor.MapEditorEnabled && segmentsToUnlock.Count > 0)
            SetMode(Mode.RevealIslandSegment);
        buyingIslandSegments = false;
        yield return Wait.While(() => collapsingIslandSegments);
    }

    void BeginReveal()
    {
        collapsingIslandSegments = true;
        Builder.SetHelicopterFlyByActive(false);
        UIGame.Instance.LockUI();
        CameraManager.SetMode(CameraManager.CameraMode.Proxy);
        CameraManager.Instance.GlideFromBase();
        if (segmentsToUnlock.Count == 0 || !SegmentStart(segmentsToUnlock[0]))
            SetMode(Mode.Inactive);
    }

    void UpdateReveal()
    {
        if (SegmentUpdate())
            return;

        SegmentFinish(segmentsToUnlock[0], GetHelicopterPosition());
        segmentsToUnlock.RemoveAt(0);
        if (segmentsToUnlock.Count == 0)
            SetMode(Mode.Inactive);
        else
            SegmentStart(segmentsToUnlock[0]);
    }

    void EndReveal()
    {
        collapsingIslandSegments = false;
        HideLargeMessage();

        // Whatever was cut short is opened without the show.
        var dropPosition = GetHelicopterPosition();
        foreach (var (place, segment) in segmentsToUnlock.Index())
        {
            if (place > 0)
                Rebuild(segment);
            SegmentFinish(segment, dropPosition);
        }

        segmentsToUnlock.Clear();
        Builder.SetHelicopterFlyByActive(true);
        UIGame.Instance.Alive?.UnlockUI();
        if (Editor.MapEditorEnabled)
            MenuMode_MainMenu.CheckForLessons();
        else
            CameraManager.SetMode(CameraManager.CameraMode.None);
        CameraManager.SetMode(CameraManager.CameraMode.Editor);
    }

    static void Rebuild(int segment) =>
        Builder.RebuildSegment(segment, Editor.EditorIslandCards(refresh: true), autoShuffle: true);

    bool SegmentStart(int segment)
    {
        Rebuild(segment);
        var cover = Builder.IslandCover;
        cover.Alive?.EnableSegment(segment, true);
        if (!Builder.GetPierPosRot(segment, addPierDrop: false, out var position, out var rotation)
            || cover.Alive?.CollapseTimeline.Alive is not { } template)
            return false;

        collapseTimelineObj = template.Host.Copy(position, rotation * HalfTurn);
        collapseTimeline = collapseTimelineObj.Below<TimelineController>();
        collapseTimeline!.EventCallback = TimelineEventCallback;
        (blockerGuide, pierGuide) = (collapseTimelineObj.Below("Blocker"), collapseTimelineObj.Below("Pier"));
        coverPivot = cover!.GetSegmentPivot(segment);
        movedPier = Builder.GetPierObjectByID(segment);
        if (movedPier != null)
            (originalPierPos, originalPierRot) = (movedPier.Transform.Position, movedPier.Transform.Rotation);

        ShowLargeMessage(TextManager.Msg("LANDINGZONEUNLOCK_Msg1"), "", "", TextManager.Msg("LANDINGZONEUNLOCK_Msg2"));
        return true;
    }

    /// <returns>Whether the show goes on.</returns>
    bool SegmentUpdate()
    {
        if (collapseTimeline == null)
            return false;

        if (blockerGuide != null && coverPivot != null)
        {
            coverPivot.Transform.Position = blockerGuide.Transform.Position;
            coverPivot.Transform.Rotation = blockerGuide.Transform.Rotation * HalfTurn;
        }

        if (pierGuide != null && movedPier != null)
        {
            movedPier.Transform.Rotation = pierGuide.Transform.Rotation * HalfTurn;
            movedPier.Transform.Position = pierGuide.Transform.Position + movedPier.Transform.Rotation * PierPivot;
        }

        return collapseTimeline.Time < collapseTimeline.EndTime;
    }

    void SegmentFinish(int segment, Vector3 dropPosition)
    {
        Builder.IslandCover.Alive?.EnableSegment(segment, false);
        PierLootDrop(segment, NoReward, dropPosition);
        if (movedPier != null)
            (movedPier.Transform.Position, movedPier.Transform.Rotation) = (originalPierPos, originalPierRot);
        movedPier = null;
        Destroy(collapseTimelineObj);
    }

    TimelineEventCallbackData.ReturnType TimelineEventCallback(TimelineEventCallbackData data)
    {
        var reward = data.TimelineEvent.Alive?.Name switch
        {
            "LootDrop1" => 3,
            "LootDrop2" => 1,
            "LootDrop3" => 0,
            "LootDrop4" => 2,
            "LootDrop5" => 4,
            _ => NoReward,
        };
        if (reward != NoReward && segmentsToUnlock is [var segment, ..])
            PierLootDrop(segment, reward, GetHelicopterPosition());
        return TimelineEventCallbackData.ReturnType.Continue;
    }
}
