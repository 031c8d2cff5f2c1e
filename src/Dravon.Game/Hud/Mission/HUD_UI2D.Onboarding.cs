namespace Dravon;

// The hints of the first missions. In all others the same box warns that time is running out.
public sealed partial class HUD_UI2D
{
    const int None = -1, MoveLesson = 1, SwapLesson = 2, SkillLesson = 3, ColourLesson = 4;
    const int WarnAtSeconds = 30, WarningEndsAt = 26, CountdownFrom = 3, NotWarned = 999;
    const string TimeWarningSound = "Hud/Time_Short";

    /// <summary>After slow motion or a touch, the stage's hint stays away for so long.</summary>
    const float HintPause = 1;

    static int onBoardingStage = None;
    static bool hasOnboardingText, hasSlowMoOnboardingText;

    UIGrid uiGridOnboarding = null!;
    UITextBlock uiTextBlockOnboarding = null!;
    TimelineController timelineOnboarding = null!;

    /// <summary>Text keys; null once their lesson is learnt.</summary>
    string? onboardingText, slowOnboardingText;

    float showOnboardingTimer;
    bool showingSlowText, pressedThisStage, doneSkillTutorial, doneSwapTutorial;

    /// <summary>The last second that was announced.</summary>
    int doneTimeWarning = NotWarned;

    /// <summary>1 teaches moving, 2 swapping, 3 skills and 4 colours; -1 in an ordinary mission.</summary>
    public static int OnBoardingLevel { get; private set; } = None;

    static bool HasHints => hasOnboardingText || hasSlowMoOnboardingText;

    bool ActiveMemberHasTargetColour =>
        SquadTargetColour != DamageElement.Undefined
        && slots.ElementAtOrDefault(SquadController.Instance.SquadIndexActive())?.Card.GetAttackColour()
        == SquadTargetColour;

    /// <param name="keepOff">No hint returns before the next stage.</param>
    public static void HideOnboarding(bool keepOff)
    {
        if (!HasHints || Registered.Alive is not { } hud)
            return;

        hud.pressedThisStage |= AIAction_SquadSlowMo.PressedThisCoverPoint;
        if (hud.timelineOnboarding.ActiveRange is { Identifier: not "Range:Out" })
            hud.timelineOnboarding.PlayRange("Range:Out");
        hud.showOnboardingTimer = HintPause;
        if (keepOff)
            hasOnboardingText = hasSlowMoOnboardingText = false;
    }

    static int LevelOf(Lesson lesson) => lesson == Lesson.FirstPlay ? MoveLesson
        : lesson == Lesson.PlayMission2 ? SwapLesson
        : lesson == Lesson.PlayMission3 ? SkillLesson
        : lesson == Lesson.PlayMissionD ? ColourLesson
        : None;

    void BindOnboarding()
    {
        uiGridOnboarding = Host.Need<UIGrid>("Grid:Onboarding");
        uiTextBlockOnboarding = Host.Need<UITextBlock>("TextBlock:Onboarding");
        timelineOnboarding = Host.Need<TimelineController>("Timeline:Onboarding");
        BindArrow();
    }

    void StartOnboarding()
    {
        // Whoever raids somewhere else first fights there like anybody.
        var lesson = Lesson.DueMission;
        OnBoardingLevel = lesson != null && lesson.Target == MissionManager.ActiveMissionInstance?.MissionUID
            ? LevelOf(lesson)
            : None;
        (onBoardingStage, doneTimeWarning, showOnboardingTimer) = (None, NotWarned, 0);
        pressedThisStage = doneSkillTutorial = hasOnboardingText = false;
        RemoveArrow();
        UpdateArrow();
        if (OnBoardingLevel == MoveLesson)
            HUDManager_Brell.Instance.Alive?.CreateInGameTutorialDialog();
    }

    /// <returns>Whether a hint takes the place of the stage's banner.</returns>
    bool ShowStageHint(int stage)
    {
        var keyStage = OnBoardingLevel == SkillLesson && !doneSkillTutorial ? 1 : stage;
        var topic = OnBoardingLevel == ColourLesson ? buildingColour.ToString() : $"Stage{keyStage}";
        onboardingText = $"TUTORIALINGAME_Level{OnBoardingLevel}_{topic}";
        slowOnboardingText = $"{onboardingText}_Slow";
        hasOnboardingText = TextManager.GetHasMessage(onboardingText);
        hasSlowMoOnboardingText = TextManager.GetHasMessage(slowOnboardingText);
        if (!hasOnboardingText || OnBoardingLevel == SwapLesson)
            return false;

        RepeatStageHint();
        showOnboardingTimer = 0;
        if (OnBoardingLevel == MoveLesson)
            ArrowTrackMoving();
        return true;
    }

    void OnMemberSwapped()
    {
        if (OnBoardingLevel != SwapLesson)
            return;

        (doneSwapTutorial, onboardingText, slowOnboardingText) = (true, null, null);
        RemoveArrow();
    }

    void OnSkillUsed()
    {
        if (OnBoardingLevel != SkillLesson)
            return;

        (doneSkillTutorial, onboardingText, slowOnboardingText) = (true, null, null);
        RemoveArrow();
    }

    void UpdateOnboarding()
    {
        if (OnBoardingLevel == None || onBoardingStage == None)
            return;

        if (HasHints)
            timelineOnboarding.GetTimeModifierComponent().TimeScale = RealSpeed;
        if (FullySlow)
            UpdateSlowHint();
        else
            UpdateStageHint();
        UpdateArrow();
    }

    void UpdateSlowHint()
    {
        showOnboardingTimer = HintPause;
        if (!hasSlowMoOnboardingText || showingSlowText)
            return;

        ShowHint(slowOnboardingText == null ? "" : TextManager.Msg(slowOnboardingText));
        showingSlowText = slowOnboardingText != null;
        if (showingSlowText)
            PointAtLesson();
    }

    void PointAtLesson()
    {
        const float AboveCard = -160, BelowSkill = 200;
        switch (OnBoardingLevel)
        {
            case MoveLesson:
                ArrowTrackMoving();
                break;
            case SwapLesson when !doneSwapTutorial:
                ArrowTrack((FindBetterMember() ?? FindReserve())?.Card.GetButton(), AboveCard);
                break;
            case SkillLesson when !doneSkillTutorial:
                var pupil = FindReserve() ?? Array.Find(slots, slot => slot.IsAlive);
                ArrowTrack(pupil?.SkillButton.GetUIButton(), BelowSkill);
                break;
            case ColourLesson:
                ArrowTrack(FindBetterMember()?.Card.GetButton(), AboveCard);
                break;
        }
    }

    SquadSlot? FindBetterMember() => SquadTargetColour == DamageElement.Undefined || ActiveMemberHasTargetColour
        ? null
        : Array.Find(slots, slot => slot.IsAlive && slot.Card.GetAttackColour() == SquadTargetColour);

    /// <summary>The first who can still be called.</summary>
    SquadSlot? FindReserve() => Array.Find(slots, slot => slot is { IsAlive: true, IsActive: false });

    void UpdateStageHint()
    {
        if (showingSlowText)
            timelineOnboarding.PlayRange("Range:Out");
        showingSlowText = false;

        var neverShown = showOnboardingTimer == 0 && uiGridOnboarding.Visibility == UIElement.VisibilityType.Hidden;
        if (hasOnboardingText && neverShown && onboardingText != null && AIAction_SquadSlowMo.PressedThisCoverPoint)
            RepeatStageHint();
        else if (hasOnboardingText && showOnboardingTimer > 0 && (showOnboardingTimer -= Clock.UnscaledDelta) <= 0)
            RepeatStageHint();

        if (OnBoardingLevel == MoveLesson && showOnboardingTimer <= 0)
            ArrowTrackMoving();
        else
            (elementToTrack, trackTimer) = (null, 0);
    }

    void RepeatStageHint()
    {
        // The hint of the colours asks for a swap, which needs somebody of that colour in the squad.
        var pointless = onboardingText == null || (OnBoardingLevel == ColourLesson && FindBetterMember() == null);
        ShowHint(pointless ? "" : TextManager.Msg(onboardingText));
    }

    void ShowHint(string text)
    {
        uiGridOnboarding.SetDrawn(true);
        uiTextBlockOnboarding.Text = text;
        if (text != "")
            timelineOnboarding.PlayRange("Range:In", forceUpdate: true);
    }

    void UpdateTimeWarning()
    {
        var time = MissionManager.GetLevelTime();
        if (time is <= 0 or >= WarnAtSeconds || HasHints)
            return;

        timelineOnboarding.GetTimeModifierComponent().TimeScale = RealSpeed;
        var seconds = (int)time;
        if (doneTimeWarning > WarnAtSeconds)
        {
            Audio.Post(TimeWarningSound);
            ShowHint(TextManager.Msg("TUTORIALINGAME_30Seconds"));
            (doneTimeWarning, showOnboardingTimer) = (WarnAtSeconds, 2);
            return;
        }

        if (doneTimeWarning == WarnAtSeconds && seconds <= WarningEndsAt)
            (uiTextBlockOnboarding.Text, doneTimeWarning) = ("", WarningEndsAt + 1);

        if (seconds is >= 1 and <= CountdownFrom && seconds < doneTimeWarning)
        {
            Audio.Post(TimeWarningSound);
            ShowHint(seconds.ToString());
            (doneTimeWarning, showOnboardingTimer) = (seconds, 1);
        }
        else if (showOnboardingTimer > 0 && (showOnboardingTimer -= Clock.UnscaledDelta) <= 0)
        {
            timelineOnboarding.PlayRange("Range:Out");
        }
    }
}
