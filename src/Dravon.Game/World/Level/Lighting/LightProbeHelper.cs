namespace Dravon;

/// <summary>Carries the baked light probes of a scene.</summary>
public sealed class LightProbeHelper : Script
{
    public EngineObject? ProbeAsset;
    public string ProbeAssetPath = "";

    static LightProbeHelper() => GameLoop.OnReset(() => ActiveProbes = null);

    public static EngineObject? ActiveProbes { get; private set; }

    public void Assign()
    {
        if (ProbeAsset != null)
            ActiveProbes = ProbeAsset;
    }

    protected override void OnDestroyed() => ActiveProbes = null;
}
