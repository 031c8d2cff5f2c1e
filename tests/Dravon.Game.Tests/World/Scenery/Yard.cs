namespace Dravon.Game.Tests;

/// <summary>The firing range, with all the scenery of <c>Yard/</c> on it.</summary>
public abstract class Yard : FiringRange
{
    readonly SceneObject yard;

    protected Yard(bool pictures = false) : base(pictures)
    {
        yard = Place("Yard");
        Loop.Step();
    }

    protected static SceneObject Place(string template) =>
        Packaged.Load<SceneObject>($"Yard/{template}.prefab")!.Copy();

    protected static HitInfo Strike(SceneObject target, float damage)
    {
        var hit = new HitInfo { Damage = damage };
        target.Send("Hit", hit);
        return hit;
    }

    protected SceneObject? Find(string name) => yard.Below(name);

    protected T Part<T>(string name) where T : Component => yard.Need<T>(name);
}
