namespace Dravon;

// The clock, which is also the button to give up: the first click asks, the second does it. A double click only asks, and
// so does Escape, however often it is pressed.
public sealed partial class HUD_UI2D
{
    const float SurrenderSeconds = 3, LowTimeSeconds = 10;

    readonly XUIButton surrenderButton = new();
    UITextBlock uiTextBlockTimer = null!;
    UIImage uiImageSurrenderIcon = null!;
    TimelineController? uiLowTimeHighlighter;
    float surrenderAreYouSure;
    int? shownSeconds;

    void BindTimer()
    {
        var button = Host.Need<UIButton>("Button:Surrender");
        surrenderButton.Bind(button, OnClickSurrender, XUIButton.StateType.AnimateBorderColours);
        uiLowTimeHighlighter = button.Get<TimelineController>();
        uiTextBlockTimer = Host.Need<UITextBlock>("TextBlock:TimerText");
        uiImageSurrenderIcon = Host.Need<UIImage>("Image:TimerIcon");
    }

    void StartTimer()
    {
        surrenderButton.InstallEventHandlers();
        (surrenderAreYouSure, shownSeconds) = (0, null);
        UpdateTimer();
    }

    void UpdateTimer()
    {
        var time = MissionManager.GetLevelTime();
        surrenderAreYouSure = MathF.Max(0, surrenderAreYouSure - Clock.UnscaledDelta);
        if (Input.BackPressed && surrenderAreYouSure == 0 && !UIRoot.IsModalActive())
            OnClickSurrender(surrenderButton.GetUIButton()!);

        ShowTime();
        var wanted = time < LowTimeSeconds ? "ActiveRange" : "InactiveRange";
        if (uiLowTimeHighlighter != null && uiLowTimeHighlighter.ActiveRange is { } range && range.Identifier != wanted)
            uiLowTimeHighlighter.PlayRange(wanted);
    }

    void ShowTime()
    {
        var seconds = (int)MissionManager.GetLevelTime();
        if (surrenderAreYouSure > 0 || shownSeconds == seconds)
            return;

        shownSeconds = seconds;
        uiImageSurrenderIcon.AtlasSprite = "Ingame_Clock";
        uiTextBlockTimer.Text = uiTextBlockPausedTime.Text = MissionManager.GetLevelTimeAsString();
    }

    void OnClickSurrender(UIControl button)
    {
        if (AIBrain.MechDefeated || DravonGameController.Instance.IsRaidDecided)
            return;

        if (surrenderAreYouSure > 0)
        {
            SquadController.Instance.KillSquad();
            return;
        }

        (surrenderAreYouSure, shownSeconds) = (SurrenderSeconds, null);
        uiImageSurrenderIcon.AtlasSprite = "Icon_Flag";
        uiTextBlockTimer.Text = TextManager.Msg("HUD_Surrender");
    }
}
