namespace Dravon;

public sealed partial class ProjectileManager
{
    Dictionary<string, ProjectileDef> projectileDefsMap = [];

    /// <summary>In the order of the file.</summary>
    public IReadOnlyList<ProjectileDef> ProjectileDefs { get; private set; } = [];

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestRecords<ListProjectileDef>(
        "ProjectileDefs.JSON",
        file => (ProjectileDefs, projectileDefsMap) = (file.Data, file.LastBy(projectile => projectile.FriendlyID)));

    /// <summary>One kind of projectile. What it does not have is empty.</summary>
    public sealed class ProjectileDef
    {
        public string FriendlyID = "";
        public string ProjectilePrefabPath = "", ImpactPrefabPath = "";
        public string MuzzleFlashPrefabPath = "", MuzzleChargePrefabPath = "";

        /// <summary>
        /// "ScreenSpace", "Splash", "SurviveImpact", "Ricochet", "Beam", "BeamSplash" or "BeamShort".
        /// </summary>
        public string ProjectileDamageType = "";

        public string Sprite = "";
        public float SpriteScale;

        [RefersTo(NameKind.Sound)]
        public string AudioFlight = "";

        public string HomingBehaviour = "";
    }

    sealed class ListProjectileDef : DataList<ProjectileDef>;
}
