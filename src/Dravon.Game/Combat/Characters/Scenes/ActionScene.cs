namespace Dravon;

/// <summary>
/// A stage of the fight at a building. Its spawn nodes run side by side and its own stages in the order of their
/// names; it is complete when all of them are.
/// </summary>
public class ActionScene : ActionElement
{
    public bool DisableOnCompletion = true;
    public float DisableOnCompletionDelay = 1.5f;

    float disableOnCompletionTimer;
    int activeChildScene;
    bool? authoredActive;

    /// <summary>By name. Only a plain stage keeps what is below it to itself.</summary>
    protected List<ActionElement> ChildElements { get; private set; } = [];

    protected List<ActionScene> ChildScenes { get; private set; } = [];

    protected override void OnCreated()
    {
        ChildElements = [.. ElementsBelow(Transform).OrderBy(element => element.Name, StringComparer.InvariantCulture)];
        ChildScenes = [.. ChildElements.OfType<ActionScene>()];
    }

    protected override void OnStep()
    {
        if (disableOnCompletionTimer > 0 && (disableOnCompletionTimer -= Clock.Delta) <= 0)
            Host.Active = false;
    }

    public override void PoolObject_Start() => authoredActive ??= Host.Active;

    public override void PoolObject_OnDestroy()
    {
        base.PoolObject_OnDestroy();
        (disableOnCompletionTimer, activeChildScene) = (0, 0);
        Host.Active = authoredActive ?? Host.Active;
    }

    public virtual void EnableScene()
    {
        Host.Active = true;
        EnableChildScene(0);
    }

    public void EnableChildScene(int index)
    {
        if (index < ChildScenes.Count)
            ChildScenes[index].EnableScene();
    }

    /// <summary>Moves on by one, if the running stage is complete.</summary>
    public void ActivateNextChildScene()
    {
        if (activeChildScene < ChildScenes.Count && ChildScenes[activeChildScene].Complete)
            EnableChildScene(++activeChildScene);
    }

    public bool AllElementsComplete() => ChildElements.TrueForAll(static element => element.Complete);

    public ActionScene? GetActionScene(string name) => ChildScenes.FindLast(scene => scene.Name == name);

    public void ResetActionSceneCompleteStatus() => Complete = false;

    public virtual void OnChildElementComplete() => CompleteOrMoveOn();

    public virtual void OnChildElementComplete(bool canRecycle) => CompleteOrMoveOn();

    public void OnBossElementComplete() => OnComplete();

    public override void OnComplete()
    {
        base.OnComplete();
        if (!DisableOnCompletion)
            return;

        disableOnCompletionTimer = DisableOnCompletionDelay;
        if (DisableOnCompletionDelay <= 0)
            Host.Active = false;
    }

    /// <summary>Draws the time of each spawn node that allows it.</summary>
    protected void RandomiseSpawnTimes(float min, float max)
    {
        SeedByTheClock();
        foreach (var node in SpawnNodes(ChildElements))
        {
            if (node.SpawnTimeBehaviour != CharBaseSpawn.SpawnTimeRandomBehaviour.UseSpawnTime)
                node.SpawnTime = Kept(node, node.SpawnTime) + Rng.Range(min, max);
            node.ForceCacheInitialState();
        }
    }

    /// <param name="forced">If not negative, it stands in for the draw.</param>
    protected void EnableRandomChildScene(int forced = -1)
    {
        var open = ChildScenes.FindAll(static scene => !scene.Complete);
        if (open.Count == 0)
            return;

        var drawn = Rng.Range(0, open.Count);
        open[forced >= 0 ? forced % open.Count : drawn].EnableScene();
    }

    protected static void SeedByTheClock() => Rng.Seed(Clock.UtcNow.Second);

    protected static IEnumerable<CharBaseSpawn> SpawnNodes(IEnumerable<ActionElement> elements) =>
        elements.Select(element => element.Get<CharBaseSpawn>()).OfType<CharBaseSpawn>();

    /// <summary>What a drawn time is added to.</summary>
    protected static float Kept(CharBaseSpawn node, float own) =>
        node.SpawnTimeBehaviour == CharBaseSpawn.SpawnTimeRandomBehaviour.AddToRandom ? own : 0;

    static IEnumerable<ActionElement> ElementsBelow(Transform parent)
    {
        foreach (var child in parent.Children())
        {
            var element = child.Get<ActionElement>();
            if (element != null)
                yield return element;
            if (element.Alive?.GetType() == typeof(ActionScene))
                continue;

            foreach (var deeper in ElementsBelow(child))
                yield return deeper;
        }
    }

    void CompleteOrMoveOn()
    {
        if (AllElementsComplete())
            OnComplete();
        else
            ActivateNextChildScene();
    }
}
