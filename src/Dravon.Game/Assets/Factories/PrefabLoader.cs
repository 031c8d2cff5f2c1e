namespace Dravon;

/// <summary>Loads one template when it is told to, and places a copy under itself.</summary>
public sealed class PrefabLoader : Script
{
    public string AssetPath = "";

    AssetRef? assetRef;
    SceneObject? assetInstance;

    /// <param name="proxy">Runs the routine, since this object may be inactive.</param>
    public void LoadAndInstantiate(Script proxy, bool instantiateState, Action<bool> del) =>
        proxy.Run(Load(instantiateState, del));

    /// <param name="instantiateState">Whether the copy begins active.</param>
    /// <param name="del">Gets true if there is no such template.</param>
    public Steps Load(bool instantiateState, Action<bool> del)
    {
        var held = assetRef ??= AssetManager.LoadAsset(AssetPath);
        while (held.KeepWaiting)
            yield return Wait.Frame;

        if (assetRef != null && assetInstance == null)
            Place(held.GetAsset<SceneObject>(), instantiateState);
        del(assetInstance == null);
    }

    public void Release()
    {
        Destroy(assetInstance);
        assetRef?.UnloadAsset();
        (assetInstance, assetRef) = (null, null);
    }

    protected override void OnDestroyed() => Release();

    void Place(SceneObject? template, bool active)
    {
        if (template == null)
        {
            Log.Error($"There is no template {AssetPath}.");
            Release();
            return;
        }

        assetInstance = active ? template.Copy() : Helper.InstantiateDisabled(template)!;
        assetInstance.Name = Helper.WithoutCloneMark(assetInstance.Name);
        assetInstance.Transform.SetParent(Transform);
        assetInstance.Transform.LocalPosition = Vector3.Zero;
        Helper.SetLayer(assetInstance, Host.Layer, recursive: true);
    }
}
