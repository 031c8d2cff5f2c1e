namespace Dravon;

/// <summary>The popup for trying a base, one's own or a friend's. It sums the defences up by element.</summary>
public sealed class ModalMissionPopupDialogHome : ModalMissionPopupDialog
{
    readonly XUIStatPanel statPanel = new();

    protected override void BindElements()
    {
        base.BindElements();
        statPanel.Bind(Host.Need<UIElement>("Grid: Stat Panel"));
    }

    protected override void Populate(int viewStage)
    {
        base.Populate(viewStage);
        ButtonAttack.PopulateForText(TextManager.Msg("MISSIONPOPUP_Home_AttackPrompt"));

        var own = MissionUID == Tunables.MissionUID_pvpBaseTest;
        UiTextBlockDescription.Text = TextManager.Msg(own ? "MISSIONPOPUP_Home_Desc" : "MISSIONPOPUP_Remote_Desc");
        var island = own
            ? new IslandCards(assetLOD: 1)
            : new(Profile.ProfilePeek!, null, assetLOD: 1, clearConsumables: false);
        Host.Need<UITextBlock>("TextBlock: IslandRating").Text = own
            ? TextManager.Msg("MISSIONPOPUP_Home_StatsPrompt", island.HoldPercent())
            : TextManager.Msg("MISSIONPOPUP_Remote_StatsPrompt");
        var buildings = Array.FindAll(island.Buildings, card => !card.IsEmptyVehicleBunker());
        statPanel.Setup(Tunables.HomeBaseMaxPossibleATK, Tunables.HomeBaseMaxPossibleHP, onlyMaxOnAllValues: true,
            toolTipText: null);
        statPanel.Populate(
            Bars(buildings.Select(island.CalculateBuildingDPS), Tunables.HomeBaseMaxPossibleATK),
            Bars(buildings.Select(island.CalculateBuildingHP), Tunables.HomeBaseMaxPossibleHP));
    }

    /// <summary>
    /// Each level multiplies the figures, so a bar grows with the root of their sum: half-way up it is not all but empty.
    /// </summary>
    static Dictionary<DamageElement, float> Bars(IEnumerable<BuildingFigure> buildings, float most)
    {
        var sums = buildings.GroupBy(building => building.Element)
            .ToDictionary(like => like.Key, like => like.Sum(building => building.Value));
        var stretch = sums.Values.Sum() is > 0 and var sum ? MathF.Sqrt(most / sum) : 1;
        return sums.ToDictionary(like => like.Key, like => like.Value * stretch);
    }

    protected override void OnStep()
    {
        base.OnStep();
        statPanel.Update();
    }
}
