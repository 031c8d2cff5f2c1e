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
    DefenderCount? defenders;
    int shownKills;
    float killTweenTimer, reinforcementsTimer;

    /// <summary>Shows how many of them must still fall; null ends that.</summary>
    public void ShowEnemyKillsHUD(DefenderCount? count)
    {
        defenders = count;
        uiGridEnemyKills.SetDrawn(count != null);
        if (count == null)
            return;

        reinforcementsTimer = 0;
        uiTextBlockEnemyLeftTitle.Text = TextManager.Msg("HUD_EnemiesLeftTitle");
        ShowKills(count.Left);
        ShowBossHealthHUD(false, DamageElement.Undefined);
    }

    void BindKills()
    {
        uiGridEnemyKills = Host.Need<UIGrid>("Grid:EnemyKills");
        uiTextBlockEnemyLeft = Host.Need<UITextBlock>("TextBlock:EnemyLeft");
        uiTextBlockEnemyLeftTitle = Host.Need<UITextBlock>("TextBlock:EnemyLeftTitle");
        timelineEnemyKills = Host.Need<TimelineController>("EnemyKillsTimeline");
    }

    /// <summary>The number drops at once, and climbs one by one as reinforcements come.</summary>
    void UpdateKills()
    {
        if (reinforcementsTimer > 0 && (reinforcementsTimer -= Clock.Delta) <= 0)
            uiTextBlockEnemyLeftTitle.Text = TextManager.Msg("HUD_EnemiesLeftTitle");
        if (defenders == null || defenders.Left == shownKills)
            return;

        if (defenders.Left < shownKills)
        {
            ShowKills(defenders.Left);
            timelineEnemyKills.PlayRange("Play");
            return;
        }

        if (reinforcementsTimer <= 0)
            uiTextBlockEnemyLeftTitle.Text = TextManager.Msg("HUD_Reinforcements");
        reinforcementsTimer = ReinforcementsSeconds;
        killTweenTimer += Clock.Delta;
        if (killTweenTimer <= 1f / (defenders.Left - shownKills + 3))
            return;

        killTweenTimer = 0;
        ShowKills(shownKills + 1);
    }

    void ShowKills(int left)
    {
        shownKills = left;
        uiTextBlockEnemyLeft.Text = left.ToString();
        uiTextBlockEnemyLeft.FontScale = left < KillsScale.Length ? KillsScale[left] : ManyKillsScale;
    }
}
