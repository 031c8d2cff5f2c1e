namespace Dravon;

/// <summary>What the services bind to in a level's scene: its cameras, spawn points and see-through shaders.</summary>
public sealed class LevelComponents : MonoSingleton<LevelComponents>
{
    public SceneObject? CameraViewScene, CameraViewSquad, CameraViewMain, CameraViewGame, CameraViewTransition;
    public SceneObject? TransitionObj;

    /// <summary>What scenery is drawn with while it fades because it blocks the view.</summary>
    public Shader? BlockingShaderDefault, BlockingShaderBuilding, BlockingShaderGuns;

    public Shader? BlockingShaderSpecular, BlockingShaderSpecularSway;

    /// <summary>Each carries a <see cref="PlayerBaseSpawn"/>.</summary>
    public List<SceneObject?> SpawnerObjects = [];

    readonly List<PlayerBaseSpawn?> playerSpawnerComponents = [];

    public Camera? MainCamera { get; private set; }

    public Camera? GameCamera { get; private set; }

    public Camera? SceneCamera { get; private set; }

    public Camera? SquadCamera { get; private set; }

    public Camera? TransitionCamera { get; private set; }

    public SceneObject? TransitionCameraObject => CameraViewTransition;

    public SceneObject? TransitionObject => TransitionObj;

    public IReadOnlyList<PlayerBaseSpawn?> PlayerSpawners => playerSpawnerComponents;

    protected override void OnCreated()
    {
        base.OnCreated();
        MainCamera = CameraViewMain.Alive?.Get<Camera>();
        GameCamera = CameraViewGame.Alive?.Get<Camera>();
        SceneCamera = CameraViewScene.Alive?.Get<Camera>();
        SquadCamera = CameraViewSquad.Alive?.Get<Camera>();
        TransitionCamera = CameraViewTransition.Alive?.Get<Camera>();
        foreach (var spawner in SpawnerObjects)
            playerSpawnerComponents.Add(spawner.Alive?.Get<PlayerBaseSpawn>());
    }
}
