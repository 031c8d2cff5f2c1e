namespace Dravon;

// Whom the squad fights, and the levels that float over a boss's weapons.
public sealed partial class HUD_UI2D
{
    const float MechLabelSeconds = 7, MechLabelsFrom = 6;
    const int MechWeaponCount = 4;

    FoePanel foePanel = null!;
    (UIGrid Grid, UITextBlock Text)[] mechWeapons = [];
    float mechWeaponHUDTimer;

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

    /// <inheritdoc cref="FoePanel.ShowGuards"/>
    public void ShowEnemyKillsHUD(DefenderCount? count) => foePanel.ShowGuards(count);

    /// <inheritdoc cref="FoePanel.ShowBoss"/>
    public void ShowBossHealthHUD(bool state, DamageElement element) => foePanel.ShowBoss(state, element);

    /// <inheritdoc cref="FoePanel.ShowBossHealth"/>
    public void UpdateBossHealthHUD(float h, float mh) => foePanel.ShowBossHealth(h, mh);

    /// <inheritdoc cref="FoePanel.ShowBossBlow"/>
    public void UpdateBossBlow(int damage) => foePanel.ShowBossBlow(damage);

    /// <summary>Takes away all that tells of a mech, which may fall just as a round begins.</summary>
    public void HideMech()
    {
        foePanel.HideBeatenBoss();
        uiGridStage.SetDrawn(false);
        HideAllMechWeapon();
    }

    void BindBoss()
    {
        foePanel = new(Host);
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
