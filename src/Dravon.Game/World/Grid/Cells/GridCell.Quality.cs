namespace Dravon;

public sealed partial class GridCell
{
    /// <summary>How the names of parts end that a weak machine does without.</summary>
    public const string ExtraDetailSuffix = "_EDT";

    public static bool IsExtraDetail(SceneObject obj) => obj.Name.EndsWith(ExtraDetailSuffix, StringComparison.Ordinal);

    public static void SetShadowComponentQualityLevel(PrefabLink[] links)
    {
        foreach (var link in links)
        {
            if (link.PrefabInstance != null && IsExtraDetail(link.PrefabInstance))
                Destroy(link);
        }
    }

    /// <summary>Keeps one coarse level of each linked model and drops the rest of it.</summary>
    public static void SetLODComponentQualityLevel(PrefabLink[] links)
    {
        foreach (var link in links)
        {
            if (link.PrefabInstance.Alive is not { } instance || instance.AllBelow<LodGroup>() is not [_, ..] groups)
                continue;

            foreach (var group in groups)
            {
                if (group.Levels.Count < 2)
                    continue;

                group.Enabled = false;
                foreach (var renderer in group.Levels[Math.Max(1, group.Levels.Count - 2)].Renderers)
                    renderer.Alive?.Transform.SetParent(instance.Transform.Parent);
            }

            Destroy(link);
        }
    }

    /// <summary>Simplifies the ground on a weak machine.</summary>
    public void ApplyComponentQualityLevel()
    {
        if (DeviceSettings.PerfIsLessThan(ProjectGlobals.MinShadowPerf))
            SetShadowComponentQualityLevel(Host.AllBelow<PrefabLink>());

        // Vehicles drive over their ground, so that stays as it is.
        if (DeviceSettings.PerfIsLessThan(ProjectGlobals.MinLODPerf)
            && BuildingController.Alive?.GetBuildingCardDefinition()?.GroundCodeSuffix() != "V")
            SetLODComponentQualityLevel(Host.AllBelow<PrefabLink>());
    }
}
