namespace Dravon;

/// <summary>The cards of the home island and the edits to them.</summary>
public sealed class IslandManager : MonoSingletonAuto<IslandManager>
{
    public static int GetPierPathLayout(IslandCards? islandCards) => 0;

    public void ValidateIslandCards(bool wasForceRestart, int bootCount, ServerResponseDel del) => del(false);
}
