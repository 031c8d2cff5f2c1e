namespace Dravon;

public sealed partial class GameFlowController
{
    const string PierNumbersPath = "Assets/Content/Base/Environments/Placements/Textures/SGN_PierNumbers_dm.png";

    readonly Dictionary<string, int> flowStageCounts = [];

    // Held for the whole process, so that no level's exit takes them along.
    IAssetBundleRef? commonComponentsRef;
    AssetRef? gameResourceRef, pierTextureRef;

    /// <summary>The stage that was started last.</summary>
    public string GameFlowStage { get; private set; } = "";

    public Routine StartFlowStage(Steps routine, string stageName)
    {
        GameFlowStage = stageName;
        flowStageCounts[stageName] = FlowStageCount(stageName) + 1;
        Log.Note("stage", stageName);
        return Run(routine);
    }

    /// <summary>How often the stage has been started in this process.</summary>
    public int FlowStageCount(string stageName) => flowStageCounts.GetValueOrDefault(stageName);

    /// <summary>Loads what every level needs. A later boot finds it all there.</summary>
    public Steps LoadCommonComponents()
    {
        if (AssetManager.Instance.UseAssetBundles && commonComponentsRef == null)
        {
            commonComponentsRef = AssetManager.LoadBundle(AssetManager.CommonBundle, asyncLoad: false);
            yield return Wait.While(() => !commonComponentsRef.Loaded);
        }

        if (gameResourceRef == null)
        {
            yield return gameResourceRef = AssetManager.LoadAsset(GameAssetManager.GameResourcesPath, asyncLoad: false);
            var template = gameResourceRef.GetAsset<SceneObject>();
            if (template == null)
                Log.Error($"{GameAssetManager.GameResourcesPath} is missing: the game goes on without its resources.");
            else if (!GameResourceHolder.ValidInstance())
                SingletonGlobals.ManualAddSingleton(template.Copy());
        }

        if (pierTextureRef == null && AssetManager.AssetExists(PierNumbersPath))
            yield return pierTextureRef = AssetManager.LoadAsset(PierNumbersPath, asyncLoad: false);
    }
}
