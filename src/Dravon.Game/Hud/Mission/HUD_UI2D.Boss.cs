namespace Dravon;

// A boss's health bar, and the levels that float over its weapons.
public sealed partial class HUD_UI2D
{
    const float BossFlashSeconds = 0.5f, MechLabelSeconds = 7, MechLabelsFrom = 6;
    const int MechWeaponCount = 4, StageBelowBoss = 88;

    (UIGrid Grid, UITextBlock Text)[] mechWeapons = [];
    UIGrid uiGridBossHealth = null!;
    UIBorder uiBorderStage = null!;
    Thickness stageMargin = null!, stageOverhang = null!;
    UIImage uiImageBossHealth = null!, uiImageBossElement = null!;
    UITextBlock uiTextBlockBossHealth = null!, uiTextBlockBossBlow = null!;
    Colour colBossHealth = Colour.White, flashColBossHealth = Colour.White;
    float previousBossHealth = -1, mechWeaponHUDTimer;
    double timerBossHealth;
    int bossBlow;

    /// <summary>What his bar says, also after he has fallen, until others are to be beaten.</summary>
    DamageElement bossElement;

    /// <summary>They show from the first second to the seventh. A level below 1 gets no label.</summary>
    public static void ShowMechWeaponLevels(IReadOnlyList<int> levels)
    {
        if (Registered.Alive is not { } hud)
            return;

        for (var i = 0; i < MechWeaponCount; i++)
        {
            var level = levels.ElementAtOrDefault(i);
            hud.SetMechWeaponText(i, level >= 1 ? TextManager.Msg("MECHWEAPON_Level", ("<VALUE>", level)) : "");
        }

        hud.HideAllMechWeapon();
        hud.mechWeaponHUDTimer = MechLabelSeconds;
    }

    public static void UpdateMechWeaponPositions(IReadOnlyList<Transform?> weapons)
    {
        if (Registered.Alive is not { mechWeaponHUDTimer: > 0 } hud
            || CameraManager.GetMainCamera().Alive is not { } camera)
            return;

        for (var i = 0; i < MechWeaponCount; i++)
        {
            var (grid, text) = hud.mechWeapons[i];
            grid.SetDrawn(hud.mechWeaponHUDTimer <= MechLabelsFrom && !string.IsNullOrEmpty(text.Text));
            if (i >= weapons.Count || weapons[i].Alive is not { } weapon)
                continue;

            var pixel = camera.WorldToScreen(weapon.Position);
            grid.OffsetXY = ToCanvas(new(pixel.X, Window.Height - pixel.Y));
        }
    }

    public void SetMechWeaponText(int index, string text)
    {
        mechWeapons[index].Text.Text = text;
        mechWeapons[index].Grid.SetDrawn(text != "");
    }

    public void HideAllMechWeapon()
    {
        mechWeaponHUDTimer = 0;
        foreach (var (grid, _) in mechWeapons)
            grid.SetDrawn(false);
    }

    /// <summary>The banner that tells the boss's rounds then comes below his bar, and not over it.</summary>
    public void ShowBossHealthHUD(bool state, DamageElement element)
    {
        uiGridBossHealth.SetDrawn(state);
        uiGridStage.Margin = stageMargin.WithMoreOnTop(state ? StageBelowBoss : 0);
        uiBorderStage.Margin = state ? new() : stageOverhang;
        uiTextBlockBossBlow.SetDrawn(false);
        (previousBossHealth, bossBlow) = (-1, 0);
        bossElement = element;
        ShowFoeElement();
        if (element == DamageElement.Undefined)
            return;

        uiImageBossElement.ShowElement(element);
        MenuMode_Helpers.GetDamageSpriteAndColour(element, out _, out colBossHealth);
        flashColBossHealth = (colBossHealth + new Colour(0.2f, 0.2f, 0.2f)).WithAlpha(1);
        uiImageBossHealth.VertexColour = colBossHealth;
    }

    /// <summary>Takes away all that tells of a mech, which may fall just as a round begins.</summary>
    public void HideMech()
    {
        ShowBossHealthHUD(false, bossElement);
        uiGridStage.SetDrawn(false);
        HideAllMechWeapon();
    }

    /// <summary>Call it in every step: a hit flashes, and the flash fades from call to call.</summary>
    public void UpdateBossHealthHUD(float h, float mh)
    {
        if (h < previousBossHealth)
            timerBossHealth = Clock.Now;
        if ((int)h != (int)previousBossHealth)
            uiTextBlockBossHealth.ShowNumber((int)h);

        var faded = MathF.Min(1, (float)(Clock.Now - timerBossHealth) / BossFlashSeconds);
        uiImageBossHealth.VertexColour = Colour.Lerp(flashColBossHealth, colBossHealth, faded);
        uiImageBossHealth.FillAmount = mh > 0 ? h / mh : 0;
        previousBossHealth = h;
    }

    /// <summary>What this raid has taken from a boss whose bar hardly moves, because it outlasts many raids.</summary>
    public void UpdateBossBlow(int damage)
    {
        if (damage == bossBlow)
            return;

        bossBlow = damage;
        uiTextBlockBossBlow.SetDrawn(true);
        uiTextBlockBossBlow.Text = TextManager.Msg("HUD_BossBlow", ("<VALUE>", MenuMode_Helpers.FormatNumber(damage)));
    }

    void BindBoss()
    {
        uiGridBossHealth = Host.Need<UIGrid>("Grid:BossHealth");
        uiImageBossHealth = uiGridBossHealth.Host.Need<UIImage>("Image:Fill");
        uiImageBossElement = uiGridBossHealth.Host.Need<UIImage>("Image:BossElement");
        uiTextBlockBossHealth = uiGridBossHealth.Host.Need<UITextBlock>("TextBlock:BossHealth");
        uiTextBlockBossBlow = Host.Need<UITextBlock>("TextBlock:BossBlow");
        mechWeapons =
        [
            .. Enumerable.Range(1, MechWeaponCount).Select(n =>
                (Host.Need<UIGrid>($"Grid:MechWeapon{n}"), Host.Need<UITextBlock>($"TextBlock:MechWeapon{n}"))),
        ];
    }

    void UpdateMechWeaponTimer()
    {
        if (mechWeaponHUDTimer > 0 && (mechWeaponHUDTimer -= Clock.Delta) <= 0)
            HideAllMechWeapon();
    }
}
