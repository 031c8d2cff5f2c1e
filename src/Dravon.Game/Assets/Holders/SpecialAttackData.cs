namespace Dravon;

/// <summary>What a squad's special attack looks like, in the world and in the HUD.</summary>
public sealed class SpecialAttackData
{
    public string EffectName = "";
    public SceneObject? SpecialAttackPrefabReference;
    public Material? HudMaterial;
}
