namespace Dravon;

// Later: what the modes of a fight tell the HUD.
public sealed partial class HUD_UI2D
{
    public static int OnBoardingLevel => -1;

    public static void ShowNextStage(string buildingSubType, BuildingController building)
    {
    }

    public static void HideOnboarding(bool keepOff)
    {
    }

    public static void UpdateInUse()
    {
    }

    public static void SetBossHealth(float health, float maxHealth)
    {
    }

    public static float GetBossHealth() => 0;
}
