namespace Dravon;

/// <summary>What is shown over a fight.</summary>
public sealed partial class HUD_UI2D : Script
{
    public void SetEnemyKills(int cur, int max, int boostInc)
    {
    }

    public void ShowEnemyKillsHUD(bool state)
    {
    }

    public void UpdateEnemyKills(bool force)
    {
    }

    public void ShowBossHealthHUD(bool state, DamageElement element)
    {
    }

    public void AddLocationRewards(MetaID buildingID)
    {
    }

    public static void ForceSlowMoOff(bool bInstant) => Clock.Scale = 1;
}
