namespace Dravon;

/// <summary>Names the sound that goes with an effect. It plays nothing: that is <see cref="EffectSound"/>.</summary>
public sealed class VFX_Audio : Component
{
    [RefersTo(NameKind.Sound)] public string AudioVFXSpawnEffect = "";
}
