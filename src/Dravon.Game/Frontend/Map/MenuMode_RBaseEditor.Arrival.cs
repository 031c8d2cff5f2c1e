namespace Dravon;

// Building the island, and the show that greets a base's new holder.
public sealed partial class MenuMode_RBaseEditor
{
    /// <summary>The wait dialog only holds taps off during the show; its spinner is not meant to be seen.</summary>
    const float NoSpinner = 6000;

    /// <summary>The buildings have landed when the banner goes, and the buttons look ready.</summary>
    const float BannerLead = 0.4f;

    const float DropSeconds = 2, DropStagger = 0.1f;

    static readonly Vector3 DropOffset = new(0, 32, 0);

    /// <summary>True once, when the player comes from the raid that has won this base.</summary>
    static bool ConsumeCapture()
    {
        if (MissionManager.PreviousMissionInstance is not { } mission)
            return false;

        var before = mission.RBaseAttackCardClone;
        mission.RBaseAttackCardClone = null;
        return RBaseManager.CapturedRBase(before, Bases.CurrentRBaseFID);
    }

    static List<BuildingController> Standing(List<MetaCard> cards) =>
        [.. cards.Select(card => Builder.GetGridCell(card).Alive?.BuildingController.Alive).OfType<BuildingController>()];

    Steps CreateIslandAndShow_Async(bool showUpgrades)
    {
        IslandManager.Instance.BuildingMoved();
        UIHelper.ShowServerWaitDialog(0);
        List<MetaCard> newBuildings = [], upgradedBuildings = [];
        if (Bases.RBaseIslandCards is { } island)
        {
            if (showUpgrades)
                Bases.EnteredRBaseCard?.NewAndUpgradedBuildings(island, out newBuildings, out upgradedBuildings);

            var emblem = CartelHelpers.GetIsPlayerCartelValid() ? LevelBuilder.PlayerClanIndex : -1;
            yield return Wait.For(IslandManager.Instance.BuildUIIsland(
                QuadrantRoot, island, emblem, delayedSpawn: false, placementResourceLabels: false));
        }

        var dropped = Standing(newBuildings);
        dropped.ForEach(building => building.Transform.Position += DropOffset);
        QuadrantRoot!.Active = true;
        ShowBaseEditor(true, mainMenu: false);
        yield return Core.WaitForEndOfFrames(SettleFrames);
        UIHelper.DismissServerWaitDialog();

        UIHelper.ShowServerWaitDialog(NoSpinner);
        yield return Core.WaitForEndOfFrames(SettleFrames);
        islandReady = true;
        yield return Core.WaitForEndOfFrames(SettleFrames);
        if (showUpgrades)
            yield return Wait.For(ShowCapture(dropped, Standing(upgradedBuildings)));

        presented = true;
        mapPins.RenewPins();
        UIHelper.DismissServerWaitDialog();
    }

    Steps ShowCapture(List<BuildingController> dropped, List<BuildingController> upgraded)
    {
        yield return Wait.While(() => !TransitionManager.ScreenIsClear);
        var banner = CapturedVFXTimeline!;
        banner.Host.Active = true;
        banner.PlayRange("Play", forceUpdate: true);
        Audio.Post("Hud/Promote_Complete");
        yield return Wait.Seconds(BannerLead);

        foreach (var (index, building) in dropped.Index())
        {
            building.Alive?.TweenMove(
                building.Transform.Position - DropOffset, Ease.OutBounce, DropSeconds + index * DropStagger);
        }

        foreach (var building in upgraded.Where(building => building != null))
        {
            var definition = CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>(building.BuildingCardFriendlyID);
            var effect = GameResourceHolder.Instance.Alive?.GetBuildingVFXPrefab(definition?.UpgradeVFXResourceKey() ?? "");
            Pooled.Show(effect, building.Transform.Position);
        }

        yield return Wait.While(() => banner != null && !banner.RangeComplete("Play"));
        banner.Alive?.Host.Active = false;
    }
}
