namespace Dravon;

/// <summary>Loads or unloads a file of sound events when a timeline or a clip sets one of its switches.</summary>
public sealed class LoadAsset : Script
{
    public string Asset = "", TargetComponent = "";
    [AlsoNamed("loadAsset")] public bool Load;
    [AlsoNamed("unloadAsset")] public bool Unload;

    protected override void OnStep()
    {
        if (Load)
            Audio.Load(Asset, TargetComponent);
        if (Unload)
            Audio.Unload($"{TargetComponent}_{Asset}");
        Load = Unload = false;
    }
}
