namespace Dravon;

/// <summary>The result screen of a mission.</summary>
public sealed partial class HUD_MissionComplete : Script
{
    public static HUD_MissionComplete? Instance => SceneObject.First<HUD_MissionComplete>();

    /// <summary>The player has seen all of it.</summary>
    public bool SequenceComplete { get; set; }

    /// <summary>The crate of the victory screen, which is loaded with the island.</summary>
    public const string Hud0AssetKey = "HUD0", Hud0AssetValue = "PF:Assets/Models/Goods/chest_standard.glb";
}
