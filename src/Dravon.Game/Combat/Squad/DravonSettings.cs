using static Dravon.KitPieceDef;

namespace Dravon;

/// <summary>The settings of the fight that is being played.</summary>
public sealed class DravonSettings : MonoSingletonAuto<DravonSettings>
{
    const int Categories = 100;

    bool initialised;

    /// <summary>By the number of each <see cref="Category"/>.</summary>
    public bool[] BuildingsRequired { get; } = new bool[Categories];

    public IReadOnlyList<string> AllIslandNames { get; } =
        ["IslandNone", "Island01", "Island02", "Island03", "Island04", "Island05"];

    public string IslandName { get; set; } = "";

    public string IslandNamePrev { get; set; } = "";

    /// <summary>The mode in which the camera begins a mission. A change shows at once.</summary>
    public CameraManager.CameraMode CameraMode
    {
        get;
        set
        {
            if (field == value)
                return;

            field = value;
            CameraManager.ResetMode(value);
            RefreshLayers();
        }
    } = CameraManager.CameraMode.FollowRoute;

    public void Initialise()
    {
        Array.Clear(BuildingsRequired);
        foreach (var category in (Category[])[Category.GuardPost, Category.GuardTower, Category.HQ, Category.GunTurret])
            BuildingsRequired[(int)category] = true;

        if (MissionManager.ActiveMissionInstance != null)
            (IslandName, initialised) = (AllIslandNames[0], true);
    }

    public void RefreshLayers()
    {
        foreach (var character in EnemyManager.Instance.EnemyList)
        {
            if (character != null && character.IsActive() && !character.IsDead() && !character.IsFlaggedForRemoval()
                && character.AiBrain.Alive?.GetLoyalty() == EnemyTargetManager.Loyalty.Attacker)
                character.RefreshLayers();
        }
    }

    /// <summary>One of the required categories.</summary>
    public Category GetRandomBuilding()
    {
        var required = Array.FindAll(
            Enum.GetValues<Category>(), category => category > Category.None && BuildingsRequired[(int)category]);
        return initialised && required.Length > 0 ? required[Rand.RandomInt(0, required.Length)] : Category.None;
    }
}
