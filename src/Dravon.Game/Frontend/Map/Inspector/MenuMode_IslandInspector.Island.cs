namespace Dravon;

// The island is built behind clouds, which part when it stands.
public sealed partial class MenuMode_IslandInspector
{
    const float FieldOfView = 44;

    /// <summary>A freshly built island is drawn this often before it is uncovered.</summary>
    const int SettleFrames = 3;

    TimelineController wipeTimelineController = null!;
    Routine? islandBuild;
    int spinsPerUnload;

    /// <summary>The island stands, and the clouds have parted.</summary>
    public bool IslandValid { get; private set; }

    static int GetIslandClanIndex() => shownPlayer?.Peek.Icon
        ?? (IsPvP
            ? PVPManager.Instance.PVPSessionContext!.ProfilePeek?.Icon
            : MissionManager.ActiveMissionInstance?.ClanIndex)
        ?? -1;

    void TakeCamera()
    {
        MenuController.EnableSkyboxCamera(true);
        MenuController.EnableMapCamera(true, CullingMask);
        var camera = touchCameraControl.Camera3D = MenuController.GetMap3DCamera()!;
        (camera.FieldOfView, camera.Near, camera.Far) = (FieldOfView, 4, 1500);
        touchCameraControl.CameraSetTo(new(6.7f, 152, -25), Quaternion.Euler(45, -180, 0));
    }

    void CreateIsland(IslandCards islandCards)
    {
        // Until its ways are known: what shows is the loot of the island before.
        rewardStats.Get<UIElement>()!.SetShown(false);
        bottomStripInfoPanel.HidePiers();
        islandBuild = MenuController.Instance.Run(CreateIsland_Async(islandCards));
    }

    void ReleaseIsland()
    {
        if (islandBuild is { Running: true })
        {
            islandBuild.Stop();
            UIHelper.DismissServerWaitDialog();
        }

        IslandValid = false;
        DeregisterPiers();
        IslandManager.Instance.ReleaseUIIsland();
    }

    Steps CreateIsland_Async(IslandCards islandCards)
    {
        UIHelper.ShowServerWaitDialog();
        (IslandValid, piers) = (false, []);
        wipeTimelineController.PlayRange("Covered", forceUpdate: true);
        yield return Core.WaitForEndOfFrames(2);

        islandCards.SetAssetLOD(0);
        islandCards.SetMinimumBuildingLevel(1);
        yield return Wait.For(IslandManager.Instance.BuildUIIsland(
            quadrantRoot, islandCards, GetIslandClanIndex(), delayedSpawn: false, placementResourceLabels: false));

        yield return Packaged.Room;
        quadrantRoot.Active = true;
        RenderSettingsController.Instance.Alive?.SetRenderSettingsMode(Builder.GetRequiredRenderSettingsMode(), true);
        yield return Packaged.Room;
        FetchMissionRequirements();
        RegisterPiers();
        yield return Packaged.Room;
        PopulatePierInfo(handleTransition: true);
        yield return Packaged.Room;
        squadInfoPanel.UpdateRequirementSet(requirementSet);
        TintAttackButton();
        SelectInitialPier();
        yield return Core.WaitForEndOfFrames(SettleFrames);

        if (spinsPerUnload++ >= Tunables.PvpSpinsPerUnload)
        {
            spinsPerUnload = 0;
            yield return Wait.For(Core.UnloadUnusedAssets());
        }

        yield return Wait.While(() => TransitionInActive);
        MenuController.Instance.ShowSpinner(false); // touches still wait for the end
        yield return CloudWipeInvoke(inRange: false);
        if (mapPins.MapPinsVisible)
            Builder.CreateMapPins();

        ResetEnemySwitchTimer();
        UIHelper.DismissServerWaitDialog();
        IslandValid = true;
    }

    /// <param name="inRange">True closes the clouds, false parts them.</param>
    /// <returns>Holds until they have come to rest.</returns>
    Wait CloudWipeInvoke(bool inRange)
    {
        var range = wipeTimelineController.GetTimelineRangeEntry(inRange ? "In" : "Out")!;
        wipeTimelineController.PlayRange(range, range.EndAction, forceUpdate: true);
        return Wait.Seconds(range.EndTime - range.StartTime);
    }
}
