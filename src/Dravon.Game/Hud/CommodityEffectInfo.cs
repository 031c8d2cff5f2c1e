namespace Dravon;

/// <summary>What is seen and heard when the player collects one kind of goods.</summary>
public sealed class CommodityEffectInfo
{
    [RefersTo(NameKind.Card)]
    public string Commodity = "";

    public SceneObject? EffectSD;
    public SceneObject? EffectHD;

    [RefersTo(NameKind.Sound)]
    public string SoundFX = "";
}
