namespace Dravon;

/// <summary>Knows all brains, and the behaviours and bullet patterns that they are built from.</summary>
public sealed partial class AIBrainManager : MonoSingletonAuto<AIBrainManager>
{
    /// <summary>The modes of every action's own state machine.</summary>
    public enum ActionModes
    {
        None,
        Inactive,
        Intro,
        MoveTo,
        Fire,
        Grenade,
        RunAndGun,
        Patrol,
        Death,
        Final,
    }

    public static readonly int AnimID_Hit = Animator.Hash("Hit");
    public static readonly int AnimID_HitTrigger = Animator.Hash("HitTrigger");
    public static readonly int AnimID_IsAlert = Animator.Hash("IsAlert");

    readonly Dictionary<string, string> behaviourPresetsDictionary = [];
    readonly Dictionary<string, ProjectilePattern> projectilePatternDictionary = [];

    static AIBrainManager() => GameLoop.OnReset(() => MainPlayer = null);

    /// <summary>The member who leads the squad: enemies aim at it.</summary>
    public static SceneObject? MainPlayer { get; set; }

    /// <summary>Where runners aim who have no target of their own: at the leader's chest.</summary>
    public static Vector3 VPlayerPos_Target => MainPlayer.Alive?.Transform.ToWorld(Vector3.Up) ?? Vector3.Zero;

    static int? LevelUnderAttack =>
        DravonGameController.Instance.GetActiveBuilding(true).Alive?.GetBuildingCardDefinition()?.Level;

    /// <summary>In the order in which they started.</summary>
    public List<AIBrain> BrainList { get; } = [];

    protected override void OnCreate() => EventManager.AddListener("OnLevelExit", (_, _) => OnLevelExit());

    public void AddBrain(AIBrain brain) => BrainList.AddUnique(brain);

    public void RemoveBrain(AIBrain brain) => BrainList.Remove(brain);

    public void OnLevelExit()
    {
        BrainList.Clear();
        MainPlayer = null;
    }

    public int EnumerateData() => 2;

    public void LoadData()
    {
        var files = ServerDataManager.Instance;
        files.RequestRecords<ListAIBehaviourData>("AIBehaviour.JSON", file => SetBehaviourPresets(file.Data));
        files.RequestRecords<ListProjectilePattern>("ProjectilePatterns.JSON", file => SetPatternPresets(file.Data));
    }

    public void SetBehaviourPresets(params AIBehaviourData[] aiBehaviour)
    {
        behaviourPresetsDictionary.Clear();
        foreach (var preset in aiBehaviour)
        {
            if (!behaviourPresetsDictionary.TryAdd(preset.AiKey, preset.AiString))
                Log.Error($"Behaviour map already contains : {preset.AiKey}");
        }
    }

    public void SetPatternPresets(params ProjectilePattern[] projectilePatterns)
    {
        projectilePatternDictionary.Clear();
        foreach (var (index, preset) in projectilePatterns.Index())
        {
            if (preset.PatternPreset.Length == 0)
                Log.Error($"Projectile pattern preset key is NULL : ({index}) {preset}");
            else if (!projectilePatternDictionary.TryAdd(preset.PatternPreset, preset))
                Log.Error($"Projectile map already contains : {preset.PatternPreset}");
        }
    }

    /// <returns>Empty if there is no such preset.</returns>
    public string GetBehaviourPreset(string presetName) =>
        behaviourPresetsDictionary.GetValueOrDefault(presetName.ToLowerInvariant(), "");

    /// <summary>The strongest variant up to the level; empty if there is no such preset.</summary>
    /// <param name="level">The level of the building under attack counts instead, while there is one.</param>
    public string GetProjectilePatternPreset(string presetName, int level) =>
        PatternFor(presetName, LevelUnderAttack ?? level)?.Pattern ?? "";

    /// <summary>Of the variant that is fired now.</summary>
    /// <returns>1 if there is no such preset.</returns>
    public float GetProjectilePatternShotsPerSecond(string presetName) =>
        GetProjectilePatternShotsPerSecond(presetName, LevelUnderAttack ?? 0);

    /// <param name="level">Of the building that it is fired from.</param>
    public float GetProjectilePatternShotsPerSecond(string presetName, int level) =>
        PatternFor(presetName, level)?.Rate ?? 1;

    ProjectilePattern? PatternFor(string presetName, int level)
    {
        var name = presetName.ToLowerInvariant();

        // Each weapon of each guard asks for every word of its pattern, so the names are put together without garbage.
        var variants = projectilePatternDictionary.GetAlternateLookup<ReadOnlySpan<char>>();
        Span<char> key = stackalloc char[name.Length + 12];
        for (var i = level; i > 0; i--)
        {
            if (key.TryWrite($"{name}_{i}", out var length) && variants.TryGetValue(key[..length], out var variant))
                return variant;
        }

        return projectilePatternDictionary.GetValueOrDefault(name);
    }

    sealed class ListAIBehaviourData : DataList<AIBehaviourData>;

    sealed class ListProjectilePattern : DataList<ProjectilePattern>;
}
