namespace Dravon;

// The guards that are still to be beaten at this building.
public sealed partial class HUD_UI2D
{
    const float ReinforcementsSeconds = 2, ManyKillsScale = 1.3f;

    /// <summary>The number grows as it nears its end.</summary>
    static readonly float[] KillsScale = [2, 2.5f, 2.3f, 2.2f, 1.8f, 1.6f, 1.4f];

    UIGrid uiGridEnemyKills = null!;
    UITextBlock uiTextBlockEnemyLeft = null!, uiTextBlockEnemyLeftTitle = null!;
    TimelineController timelineEnemyKills = null!;
    int previousKills, targetKills;
    float killTweenTimer, reinforcementsTimer;

    public void InitEnemyKillsHUD()
    {
        (uiTextBlockEnemyLeft.Text, reinforcementsTimer) = ("", 0);
        uiTextBlockEnemyLeftTitle.Text = TextManager.Msg("HUD_EnemiesLeftTitle");
    }

    public void ShowEnemyKillsHUD(bool state) => uiGridEnemyKills.SetDrawn(state);

    /// <param name="cur">How many are left.</param>
    /// <param name="boostInc">How many of them have just come as reinforcements.</param>
    public void SetEnemyKills(int cur, int max, int boostInc)
    {
        if (boostInc > 0)
        {
            uiTextBlockEnemyLeftTitle.Text = TextManager.Msg("HUD_Reinforcements");
            reinforcementsTimer = ReinforcementsSeconds;
        }

        targetKills = cur;
        UpdateEnemyKills(forceTarget: false);
    }

    /// <summary>The number drops at once, but climbs one by one unless it is forced.</summary>
    public void UpdateEnemyKills(bool forceTarget)
    {
        if (!forceTarget && targetKills == previousKills)
            return;

        var shown = targetKills;
        if (!forceTarget && targetKills > previousKills)
        {
            killTweenTimer += Clock.Delta;
            if (killTweenTimer <= 1f / (targetKills - previousKills + 3))
                return;

            (killTweenTimer, shown) = (0, previousKills + 1);
        }

        if (!forceTarget && shown < previousKills)
            timelineEnemyKills.PlayRange("Play");
        previousKills = shown;
        uiTextBlockEnemyLeft.Text = shown.ToString();
        uiTextBlockEnemyLeft.FontScale = shown >= 0 && shown < KillsScale.Length ? KillsScale[shown] : ManyKillsScale;
    }

    void BindKills()
    {
        uiGridEnemyKills = Host.Need<UIGrid>("Grid:EnemyKills");
        uiTextBlockEnemyLeft = Host.Need<UITextBlock>("TextBlock:EnemyLeft");
        uiTextBlockEnemyLeftTitle = Host.Need<UITextBlock>("TextBlock:EnemyLeftTitle");
        timelineEnemyKills = Host.Need<TimelineController>("EnemyKillsTimeline");
        InitEnemyKillsHUD();
    }

    void UpdateReinforcements()
    {
        if (reinforcementsTimer > 0 && (reinforcementsTimer -= Clock.Delta) <= 0)
            uiTextBlockEnemyLeftTitle.Text = TextManager.Msg("HUD_EnemiesLeftTitle");
    }
}
