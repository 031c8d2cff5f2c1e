namespace Dravon;

/// <summary>Puts a fence and a crane around a building of the home island while its builder is at work.</summary>
public sealed class ConstructionSite : Script
{
    const float SecondsBetweenLooks = 0.25f;

    public SceneObject? Site;

    /// <summary>The model; until it is built for the first time, a heap of timber stands in its place.</summary>
    public SceneObject? Building;

    BuildingController? controller;
    SceneObject? site;
    float untilNextLook;
    CardsWatch cards;

    protected override void OnStarted()
    {
        controller = Host.Above<BuildingController>();
        Enabled = controller != null && LevelBuilder.Instance.IsEditorLevel();
    }

    protected override void OnStep()
    {
        untilNextLook -= Clock.UnscaledDelta;
        if (controller == null || (!cards.Changes() && untilNextLook > 0))
            return;

        untilNextLook = SecondsBetweenLooks;
        var working = controller.ActiveCard is { ValidTimeTillUpgrade: true };
        if (working == (site != null))
            return;

        var unbuilt = working && controller.GetBuildingCardDefinition()?.Level == 0;
        Destroy(site);
        site = working ? Site.Alive?.Copy(Host) : null;
        LevelBuilder.Instance.LetTapsMeet(site);
        site.Alive?.Below("Heap").Alive?.Active = unbuilt;
        Building.Alive?.Active = !unbuilt;
    }
}
