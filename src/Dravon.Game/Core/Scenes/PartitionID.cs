namespace Dravon;

/// <summary>The homes of objects made at run time. Leaving a level empties all but two of them.</summary>
public enum PartitionID
{
    WarmUpPool,
    SceneGroups,
    Persistent,
    Enemy,
    Item,
    Misc,
    VFX,
    HUD,
    Allies,
    Map,
    TempWarmUp,
    Skins,
}
