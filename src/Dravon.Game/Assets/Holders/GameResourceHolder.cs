/*
 * Turns the public lists of assets into dictionaries, so that callers can ask for a template,
 * texture, material or shader list by name and get null where there is none. OnCreated fills them
 * through MapByName, which uses the asset's own name, and MapByKey, which uses the key stored
 * beside the asset. The getters read the dictionaries and not the lists, so they find nothing
 * until OnCreated has run, and miss what is added to a list later. Special attacks differ from the
 * rest: an unknown name gets the entry called Default.
 */
namespace Dravon;

/// <summary>The hand-made art that every level needs, by name. All names are compared exactly.</summary>
public sealed class GameResourceHolder : MonoSingleton<GameResourceHolder>
{
    public List<SceneObject?> PrefabReferences = [];
    public List<Texture?> TextureReferences = [];
    public List<Material?> MaterialReferences = [];
    public List<SpecialAttackData> SpecialAttackData = [];

    /// <summary>The first one brings the squad to the island.</summary>
    public List<SceneObject> IntroPrefabs = [];

    public List<AssetKeyValuePair> BuildingRewardPrefabs = [];
    public List<AssetKeyValuePair> EnemyRewardPrefabs = [];
    public List<AssetKeyValuePair> BuildingHitPrefabs = [];
    public List<AssetKeyValuePair> BuildingVFXPrefabs = [];
    public List<AssetKeyValuePair> AiBrainPrefabs = [];
    public List<AssetKeyValuePair> VolumeDamagePrefabs = [];

    /// <summary>By the names of the levels.</summary>
    public List<ObjectKeyValuePair> ShaderVariantCollections = [];

    /// <summary>
    /// The maps by asset name hold no null values, so a null from their getters means that no asset
    /// of that name was listed.
    /// </summary>
    readonly Dictionary<string, SceneObject> prefabMap = [];
    readonly Dictionary<string, Texture> textureMap = [];
    readonly Dictionary<string, Material> materialMap = [];
    readonly Dictionary<string, SpecialAttackData> specialAttackDataMap = [];
    /// <summary>
    /// The maps by key may hold null values, so their getters give the same null for a key without
    /// an asset as for an unknown key.
    /// </summary>
    readonly Dictionary<string, SceneObject?> buildingRewardPrefabMap = [];
    readonly Dictionary<string, SceneObject?> enemyRewardPrefabMap = [];
    readonly Dictionary<string, SceneObject?> buildingHitPrefabMap = [];
    readonly Dictionary<string, SceneObject?> buildingVFXPrefabMap = [];
    readonly Dictionary<string, SceneObject?> aiBrainPrefabMap = [];
    readonly Dictionary<string, SceneObject?> volumeDamagePrefabMap = [];
    readonly Dictionary<string, ShaderList?> shaderVariantCollectionsMap = [];

    public SceneObject? GetReferencedPrefab(string prefabName) => prefabMap.GetValueOrDefault(prefabName);

    public Texture? GetReferencedTexture(string textureName) => textureMap.GetValueOrDefault(textureName);

    public Material? GetReferencedMaterial(string materialName) => materialMap.GetValueOrDefault(materialName);

    /// <summary>
    /// Default steps in only for a missing entry. An entry that exists without a prefab gives null
    /// here.
    /// </summary>
    public SceneObject? GetReferencedSpecialAttackPrefab(string prefabName) =>
        SpecialAttack(prefabName)?.SpecialAttackPrefabReference;

    public Material? GetReferencedSpecialAttackMaterial(string prefabName) => SpecialAttack(prefabName)?.HudMaterial;

    public SceneObject? GetBuildingRewardPrefab(string key) => buildingRewardPrefabMap.GetValueOrDefault(key);

    public SceneObject? GetEnemyRewardPrefab(string key) => enemyRewardPrefabMap.GetValueOrDefault(key);

    public SceneObject? GetBuildingHitPrefab(string key) => buildingHitPrefabMap.GetValueOrDefault(key);

    public SceneObject? GetBuildingVFXPrefab(string key) => buildingVFXPrefabMap.GetValueOrDefault(key);

    public SceneObject? GetAIBrainPrefab(string key) => aiBrainPrefabMap.GetValueOrDefault(key);

    public SceneObject? GetVolumeDamagePrefab(string key) => volumeDamagePrefabMap.GetValueOrDefault(key);

    public ShaderList? GetShaderVariantCollection(string key) =>
        shaderVariantCollectionsMap.GetValueOrDefault(key);

    protected override void OnCreated()
    {
        MapByName(PrefabReferences, prefabMap);
        MapByName(TextureReferences, textureMap);
        MapByName(MaterialReferences, materialMap);
        foreach (var attack in SpecialAttackData)
            specialAttackDataMap[attack.EffectName] = attack;

        MapByKey(BuildingRewardPrefabs, buildingRewardPrefabMap);
        MapByKey(EnemyRewardPrefabs, enemyRewardPrefabMap);
        MapByKey(BuildingHitPrefabs, buildingHitPrefabMap);
        MapByKey(BuildingVFXPrefabs, buildingVFXPrefabMap);
        MapByKey(AiBrainPrefabs, aiBrainPrefabMap);
        MapByKey(VolumeDamagePrefabs, volumeDamagePrefabMap);
        // A value of some other kind becomes null through the cast instead of failing, and its key
        // stays in the map.
        foreach (var pair in ShaderVariantCollections)
            shaderVariantCollectionsMap[pair.Key] = pair.Value as ShaderList;
    }

    /// <summary>
    /// Of two assets with the same name the later one in the list wins, without a message.
    /// </summary>
    static void MapByName<T>(List<T?> assets, Dictionary<string, T> map) where T : EngineObject
    {
        foreach (var asset in assets)
        {
            // An empty slot has no name to be filed under.
            if (asset != null)
                map[asset.Name] = asset;
        }
    }

    static void MapByKey(List<AssetKeyValuePair> pairs, Dictionary<string, SceneObject?> map)
    {
        foreach (var pair in pairs)
            map[pair.Key] = pair.Value;
    }

    /// <summary>
    /// With entries Default and Fire, Fire gives its own data and Ice gives that of Default.
    /// Without a Default entry Ice gives null, which the two callers pass on.
    /// </summary>
    SpecialAttackData? SpecialAttack(string name) =>
        specialAttackDataMap.GetValueOrDefault(name) ?? specialAttackDataMap.GetValueOrDefault("Default");
}
