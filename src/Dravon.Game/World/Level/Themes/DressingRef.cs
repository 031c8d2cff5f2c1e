/*
 * Turns a dressing id into an object hung under a parent: the definition gives an asset key for
 * the current theme, the level builder a factory for that key, and the factory an instance. Where
 * there is no definition, key or factory the result is null without a log entry; only a failed
 * instantiation is logged.
 */
namespace Dravon;

/// <summary>Grows one dressing of the current theme at its place.</summary>
public sealed class DressingRef : Script
{
    public string DressingID = "";
    public SceneObject? DressingGO;

    public static SceneObject? CreateDressing(string dressingID, Transform parent)
    {
        var key =
            ThemeManager.Instance.GetDressingDefinition(dressingID)?.AssetKey(MenuController.ValidInstance() ? 0 : 1);
        if (string.IsNullOrEmpty(key) || LevelBuilder.FactoryOf(key) is not { } factory)
            return null;

        if (factory.Instantiate()?.GameObject.Alive is not { } dressing)
        {
            Log.Error("Missing dressing asset : " + key);
            return null;
        }

        dressing.Transform.SetParent(parent, keepWorld: false);
        (dressing.Transform.LocalPosition, dressing.Transform.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        return dressing;
    }

    /// <summary>For a model that is shown before its first step.</summary>
    public void Start()
    {
        // Growing only into an empty slot lets Start be called early and again by OnStarted
        // without a second dressing.
        if (DressingGO == null)
            DressingGO = CreateDressing(DressingID, Transform);
    }

    protected override void OnStarted() => Start();
}
