namespace Dravon;

// The percentage beside the active member: for a while after each change, and for good when it is low. While the camera
// travels to the next building he is out of the picture, and so is his percentage.
public sealed partial class HUD_UI2D
{
    const float HealthShownSeconds = 2, LowHealthPercent = 25;

    /// <summary>Further left the text would leave the window; low health is written twice as large.</summary>
    const float HealthLeftLimit = 100, LowHealthLeftLimit = 132;

    UIGrid uiGridHealth = null!;
    UIGrid? uiGridHealthChild;
    UITextBlock uiTextBlockHealth = null!;
    float showHealthTimer, lastShownHealth = -1;

    /// <summary>From 0 to 100, made before the fight.</summary>
    string[] healthTexts = [];

    /// <summary>In the units of the HUD's canvases, from the top left.</summary>
    public static void SetSquadHealthMeterScreenPosition(float x, float y) =>
        Registered.Alive?.SetSquadHUDPositionHealthMeter(x, y);

    public void SetSquadHUDPositionHealthMeter(float x, float y)
    {
        var limit = lastShownHealth <= LowHealthPercent ? LowHealthLeftLimit : HealthLeftLimit;
        uiGridHealth.OffsetXY = new(MathF.Max(x, UIUtility.AdjustForDefinition(limit)), y);
    }

    void BindHealth()
    {
        uiGridHealth = Host.Need<UIGrid>("Grid:PlayerHealthPositioner");
        uiGridHealthChild = uiGridHealth.Transform.Children().FirstOrDefault().Alive?.Get<UIGrid>();
        uiTextBlockHealth = uiGridHealth.Host.Need<UITextBlock>("TextBlock:PlayerHealth");
    }

    void StartHealth()
    {
        Host.Below<UIGrid>("Grid:HealthMeter").Alive?.SetDrawn(false);
        healthTexts = [.. Enumerable.Range(0, 101).Select(percent => MenuMode_Helpers.FormatPercentage(percent))];
        (lastShownHealth, uiTextBlockHealth.Text, showHealthTimer) = (100, healthTexts[100], 0);
    }

    void UpdateHealth()
    {
        var health = SquadController.Instance.GetActiveSquadMember().Alive?.HealthComponent;
        if (health != null)
            ShowHealth(health.MaxHealth > 0 ? health.GetHealth() * 100 / health.MaxHealth : 0);
        showHealthTimer = health == null || SquadSelectShows ? 0 : MathF.Max(0, showHealthTimer - Clock.Delta);

        // In the first lesson the arrow points at the grid, which must keep following the member.
        var keepGrid = OnBoardingLevel == MoveLesson;
        uiGridHealth.SetDrawn(keepGrid || (showHealthTimer > 0 && !AIAction_SquadMember.CameraTravels));
        uiGridHealthChild.Alive?.SetDrawn(!keepGrid || showHealthTimer > 0);
    }

    void ShowHealth(float percent)
    {
        var low = percent <= LowHealthPercent;
        if (low || percent != lastShownHealth)
            showHealthTimer = HealthShownSeconds;
        uiTextBlockHealth.Text = healthTexts[Maths.Clamp((int)MathF.Ceiling(percent), 0, 100)];

        lastShownHealth = percent;
        uiTextBlockHealth.FontColour = low ? MenuMode_Helpers.ColourLoss : Colour.White;
        uiTextBlockHealth.Scale = new(low ? 2 : 1);
    }
}
