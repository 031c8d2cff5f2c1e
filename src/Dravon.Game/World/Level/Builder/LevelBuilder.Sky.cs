/*
 * Places the sky object beneath the island and fits the lighting's clouds around it. CreateSkyBox
 * and ReloadSkyBox share skyBoxObj, the reload passing CreateSkyBox as its load callback, while
 * AdjustCloudCover works on prefabs linked below the lighting component.
 */
namespace Dravon;

public sealed partial class LevelBuilder
{
    const float SkyDrop = 2;

    /// <summary>Clouds are made for an island of this many cell radii, and shrink only so far.</summary>
    const float CloudCoverRadii = 18, LeastCloudScale = 0.75f;

    public void CreateSkyBox()
    {
        // The previous sky goes first, so that repeated calls do not leave two.
        Discard(ref skyBoxObj);
        skyBoxObj = CreateDecoration(IslandDecorationDef.Sky, null, quadrantObj);
        skyBoxObj.Alive?.Transform.LocalPosition = Vector3.Down * SkyDrop * IslandScalar();
    }

    public void ReloadSkyBox(RenderSettingsComponent.Mode newLightingType)
    {
        if (MissionManager.GetIslandCards() is not { } islandCards)
            return;

        islandCards.GetDecorationConditions(out var island, out _, out var vip);
        Run(ReloadAssetAsync(
            islandCards, IslandDecorationDef.Sky, island, newLightingType.ToString(), vip,
            unloadDel: () => Discard(ref skyBoxObj), loadDel: CreateSkyBox));
    }

    /// <summary>Lays the clouds of the island's lighting around it.</summary>
    public void AdjustCloudCover()
    {
        var mode = GetRequiredRenderSettingsMode();
        var lighting = RenderSettingsController.Instance.Alive?.GetRenderSettingsComponentByMode(mode, editorLevel);
        if (lighting == null
            || !GetIslandCentreRadiusRough(out var centre, out var radius, accurate: true, extraHexes: 0))
            return;

        var cellRadius = grid!.Info.Radius;
        // Two cell radii of margin are added: an island of 16 cell radii gives 18 / 18 = 1, while
        // one of 10 gives 0.67 and is held at 0.75.
        var scale = MathF.Max((radius + (2 * cellRadius)) / (CloudCoverRadii * cellRadius), LeastCloudScale);
        foreach (var link in lighting.Host.AllBelow<PrefabLink>())
        {
            link.Initialise();
            // Clouds are found by a case-sensitive part of their object's name, so renaming it
            // would leave them unmoved. They keep their own height.
            if (link.PrefabInstance.Alive?.Transform.Alive is { } clouds
                && clouds.Host.Name.Contains("CloudCover", StringComparison.Ordinal))
                (clouds.Position, clouds.LocalScale) = (centre with { Y = clouds.Position.Y }, new Vector3(scale));
        }
    }
}
