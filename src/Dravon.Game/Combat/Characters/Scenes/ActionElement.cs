namespace Dravon;

/// <summary>A part of the fight at a building that can be completed, and then tells the stage above it.</summary>
public class ActionElement : Script, IPoolRecycleable
{
    public bool Complete { get; protected set; }

    /// <summary>A node of a wave spawns only while this is set.</summary>
    public bool ElementEnabled { get; set; } = true;

    public ActionScene? ParentScene => field = field.Alive ?? Transform.Parent.Alive?.Host.Above<ActionScene>();

    public static void OnElementComplete(SceneObject go) => go.Get<ActionElement>().Alive?.OnComplete();

    public static void OnElementComplete(SceneObject go, bool canRecycle) =>
        go.Get<ActionElement>().Alive?.OnComplete(canRecycle);

    public static void OnBossElementComplete(SceneObject go) => go.Get<ActionElement>().Alive?.OnBossComplete();

    public virtual void PoolObject_Warmup()
    {
    }

    public virtual void PoolObject_Start()
    {
    }

    public virtual void PoolObject_OnDestroy() => (Complete, ElementEnabled) = (false, true);

    public virtual void OnComplete()
    {
        Complete = true;
        ParentScene.Alive?.OnChildElementComplete();
    }

    /// <param name="canRecycle">False if it has nothing more to give in a later wave.</param>
    public void OnComplete(bool canRecycle)
    {
        Complete = true;
        ParentScene.Alive?.OnChildElementComplete(canRecycle);
    }

    /// <summary>Ends the whole stage.</summary>
    public void OnBossComplete()
    {
        Complete = true;
        ParentScene.Alive?.OnBossElementComplete();
    }
}
