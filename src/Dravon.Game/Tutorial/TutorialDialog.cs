namespace Dravon;

/// <summary>The guide's conversation with the player.</summary>
public sealed partial class TutorialDialog : Script
{
    public static bool IslandInteractionRequired() => false;

    public static bool IsActiveCheap() => false;

    public static SceneObject? GetLootBarge(bool collectReward) => null;

    public static void DoJoinCartel1()
    {
    }
}
