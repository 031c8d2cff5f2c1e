namespace Dravon;

/// <summary>Whom the squad fights: how many guards are left or how much health a boss has, and of which element they are.</summary>
sealed class FoePanel(SceneObject hud)
{
    const float ReinforcementsSeconds = 2, ManyKillsScale = 1.3f, BossFlashSeconds = 0.5f;
    const int StageBelowBoss = 88;

    /// <summary>The number grows as it nears its end.</summary>
    static readonly float[] KillsScale = [2, 2.5f, 2.3f, 2.2f, 1.8f, 1.6f, 1.4f];

    readonly UIImage uiImageFoeElement = hud.Need<UIImage>("Image:FoeElement");
    readonly UIBorder uiBorderFoeElement = hud.Need<UIBorder>("Border:FoeElement");
    readonly UIGrid uiGridEnemyKills = hud.Need<UIGrid>("Grid:EnemyKills");
    readonly UITextBlock uiTextBlockEnemyLeft = hud.Need<UITextBlock>("TextBlock:EnemyLeft");
    readonly UITextBlock uiTextBlockEnemyLeftTitle = hud.Need<UITextBlock>("TextBlock:EnemyLeftTitle");
    readonly TimelineController timelineEnemyKills = hud.Need<TimelineController>("EnemyKillsTimeline");
    readonly UIGrid uiGridBossHealth = hud.Need<UIGrid>("Grid:BossHealth"), uiGridStage = hud.Need<UIGrid>("Grid:Stage");
    readonly UIImage uiImageBossHealth = hud.Need("Grid:BossHealth").Need<UIImage>("Image:Fill");
    readonly UIImage uiImageBossElement = hud.Need<UIImage>("Image:BossElement");
    readonly UITextBlock uiTextBlockBossHealth = hud.Need<UITextBlock>("TextBlock:BossHealth");
    readonly UITextBlock uiTextBlockBossBlow = hud.Need<UITextBlock>("TextBlock:BossBlow");
    readonly UIBorder uiBorderStage = hud.Need<UIBorder>("Border:Stage");
    readonly Thickness stageMargin = hud.Need<UIGrid>("Grid:Stage").Margin;
    readonly Thickness stageOverhang = hud.Need<UIBorder>("Border:Stage").Margin;

    DefenderCount? guards;
    int shownKills, bossBlow;
    float killTweenTimer, reinforcementsTimer, previousBossHealth = -1;
    double timerBossHealth;
    Colour colBossHealth = Colour.White, flashColBossHealth = Colour.White;

    /// <summary>What his bar says, also after he has fallen, until others are to be beaten.</summary>
    DamageElement bossElement = DamageElement.Undefined;

    /// <summary>That of the building under attack.</summary>
    public DamageElement BuildingColour { get; set; } = DamageElement.Undefined;

    /// <summary>
    /// That of the guards who stand there: those of a headquarters may have another one than what comes after them.
    /// </summary>
    public DamageElement Element { get; private set; } = DamageElement.Undefined;

    /// <returns>Whether they are of another element now.</returns>
    public bool Update()
    {
        UpdateKills();
        var element =
            HUD_UI2D.ElementsAreTaught ? EnemyManager.ColourOfGuards() ?? BuildingColour : DamageElement.Undefined;
        if (element == Element)
            return false;

        Element = element;
        ShowElement();
        return true;
    }

    /// <summary>Shows how many of them must still fall; null ends that.</summary>
    public void ShowGuards(DefenderCount? count)
    {
        guards = count;
        uiGridEnemyKills.SetDrawn(count != null);
        if (count == null)
            return;

        reinforcementsTimer = 0;
        uiTextBlockEnemyLeftTitle.Text = TextManager.Msg("HUD_EnemiesLeftTitle");
        ShowKills(count.Left);
        ShowBoss(false, DamageElement.Undefined);
    }

    /// <summary>The banner that tells the boss's rounds then comes below his bar, and not over it.</summary>
    public void ShowBoss(bool stands, DamageElement element)
    {
        uiGridBossHealth.SetDrawn(stands);
        uiGridStage.Margin = stageMargin.WithMoreOnTop(stands ? StageBelowBoss : 0);
        uiBorderStage.Margin = stands ? new() : stageOverhang;
        uiTextBlockBossBlow.SetDrawn(false);
        (previousBossHealth, bossBlow, bossElement) = (-1, 0, element);
        ShowElement();
        if (element == DamageElement.Undefined)
            return;

        uiImageBossElement.ShowElement(element);
        MenuMode_Helpers.GetDamageSpriteAndColour(element, out _, out colBossHealth);
        flashColBossHealth = (colBossHealth + new Colour(0.2f, 0.2f, 0.2f)).WithAlpha(1);
        uiImageBossHealth.VertexColour = colBossHealth;
    }

    public void HideBeatenBoss() => ShowBoss(false, bossElement);

    /// <summary>Call it in every step: a hit flashes, and the flash fades from call to call.</summary>
    public void ShowBossHealth(float health, float most)
    {
        if (health < previousBossHealth)
            timerBossHealth = Clock.Now;
        if ((int)health != (int)previousBossHealth)
            uiTextBlockBossHealth.ShowNumber((int)health);

        var faded = MathF.Min(1, (float)(Clock.Now - timerBossHealth) / BossFlashSeconds);
        uiImageBossHealth.VertexColour = Colour.Lerp(flashColBossHealth, colBossHealth, faded);
        uiImageBossHealth.FillAmount = most > 0 ? health / most : 0;
        previousBossHealth = health;
    }

    /// <summary>What this raid has taken from a boss whose bar hardly moves, because it outlasts many raids.</summary>
    public void ShowBossBlow(int damage)
    {
        if (damage == bossBlow)
            return;

        bossBlow = damage;
        uiTextBlockBossBlow.SetDrawn(true);
        uiTextBlockBossBlow.Text = TextManager.Msg("HUD_BossBlow", ("<VALUE>", MenuMode_Helpers.FormatNumber(damage)));
    }

    /// <summary>A boss's own bar has the emblem, too, and it need not stand there twice.</summary>
    void ShowElement()
    {
        uiImageFoeElement.ShowElement(Element == bossElement ? DamageElement.Undefined : Element);
        uiBorderFoeElement.Visibility = uiImageFoeElement.Visibility;
    }

    /// <summary>The number drops at once, and climbs one by one as reinforcements come.</summary>
    void UpdateKills()
    {
        if (reinforcementsTimer > 0 && (reinforcementsTimer -= Clock.Delta) <= 0)
            uiTextBlockEnemyLeftTitle.Text = TextManager.Msg("HUD_EnemiesLeftTitle");
        if (guards == null || guards.Left == shownKills)
            return;

        if (guards.Left < shownKills)
        {
            ShowKills(guards.Left);
            timelineEnemyKills.PlayRange("Play");
            return;
        }

        if (reinforcementsTimer <= 0)
            uiTextBlockEnemyLeftTitle.Text = TextManager.Msg("HUD_Reinforcements");
        reinforcementsTimer = ReinforcementsSeconds;
        killTweenTimer += Clock.Delta;
        if (killTweenTimer <= 1f / (guards.Left - shownKills + 3))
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
