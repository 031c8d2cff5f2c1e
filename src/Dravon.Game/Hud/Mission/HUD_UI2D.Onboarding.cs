namespace Dravon;

// What the box says: the hints of the first missions, and in all others that time is running out.
public sealed partial class HUD_UI2D
{
    const int None = -1, MoveLesson = 1, SwapLesson = 2, SkillLesson = 3, ColourLesson = 4;
    const int WarnAtSeconds = 30, CountdownFrom = 3;

    /// <summary>After slow motion or a touch, the stage's hint stays away for so long.</summary>
    const float HintPause = 1;

    HintBox hintBox = null!;

    /// <summary>Text keys. The stage's are null without one, once their lesson is learnt, and after the fight.</summary>
    string? stageHint, slowHint, shownHint;

    float hintPause;
    bool pressedThisStage, lessonIsLearnt;
    int announcedSecond;

    /// <summary>1 teaches moving, 2 swapping, 3 skills and 4 colours; -1 in an ordinary mission.</summary>
    public static int OnBoardingLevel { get; private set; } = None;

    /// <summary>Before their lesson nothing tells of them.</summary>
    public static bool ElementsAreTaught => OnBoardingLevel is None or ColourLesson;

    bool HasHints => stageHint != null || slowHint != null;

    string? DueHint => FullySlow && slowHint != null ? slowHint
        : hintPause > 0 || (OnBoardingLevel == SwapLesson && !AIAction_SquadSlowMo.PressedThisCoverPoint) ? null
        : stageHint;

    bool ActiveMemberHasTargetColour =>
        SquadTargetColour != DamageElement.Undefined
        && slots.ElementAtOrDefault(SquadController.Instance.SquadIndexActive())?.Card.GetAttackColour()
        == SquadTargetColour;

    /// <param name="keepOff">No hint returns before the next stage.</param>
    public static void HideOnboarding(bool keepOff)
    {
        if (Registered.Alive is not { HasHints: true } hud)
            return;

        hud.pressedThisStage |= AIAction_SquadSlowMo.PressedThisCoverPoint;
        hud.hintPause = HintPause;
        if (keepOff)
            hud.stageHint = hud.slowHint = null;
    }

    static int LevelOf(Lesson lesson) => lesson == Lesson.FirstPlay ? MoveLesson
        : lesson == Lesson.PlayMission2 ? SwapLesson
        : lesson == Lesson.PlayMission3 ? SkillLesson
        : lesson == Lesson.PlayMissionD ? ColourLesson
        : None;

    void BindOnboarding()
    {
        hintBox = new(Host);
        BindArrow();
    }

    void StartOnboarding()
    {
        // Whoever raids somewhere else first fights there like anybody.
        var lesson = Lesson.DueMission;
        OnBoardingLevel = lesson != null && lesson.Target == MissionManager.ActiveMissionInstance?.MissionUID
            ? LevelOf(lesson)
            : None;
        (stageHint, slowHint, announcedSecond) = (null, null, 0);
        pressedThisStage = lessonIsLearnt = false;
        RemoveArrow();
        UpdateArrow();
        if (OnBoardingLevel == MoveLesson)
            HUDManager_Brell.Instance.Alive?.CreateInGameTutorialDialog();
    }

    /// <returns>Whether a hint takes the place of the stage's banner.</returns>
    bool ShowStageHint(int stage)
    {
        var keyStage = OnBoardingLevel is SwapLesson or SkillLesson && !lessonIsLearnt ? 1 : stage;
        var topic = OnBoardingLevel == ColourLesson ? foePanel.BuildingColour.ToString() : $"Stage{keyStage}";
        stageHint = Known($"TUTORIALINGAME_Level{OnBoardingLevel}_{topic}");
        slowHint = Known($"TUTORIALINGAME_Level{OnBoardingLevel}_{topic}_Slow");
        (shownHint, hintPause) = (null, 0);
        return stageHint != null && OnBoardingLevel != SwapLesson;

        static string? Known(string key) => TextManager.GetHasMessage(key) ? key : null;
    }

    void OnMemberSwapped()
    {
        if (OnBoardingLevel == SwapLesson)
            EndLesson();
    }

    void OnSkillUsed()
    {
        if (OnBoardingLevel == SkillLesson)
            EndLesson();
    }

    void EndLesson()
    {
        lessonIsLearnt = true;
        stageHint = slowHint = null;
        RemoveArrow();
    }

    void UpdateOnboarding()
    {
        if (OnBoardingLevel == None)
            return;

        hintPause = FullySlow && slowHint != null ? HintPause : MathF.Max(0, hintPause - Clock.UnscaledDelta);
        if (DueHint is var due && due != shownHint)
            ShowHint(due);
        if (!FullySlow && OnBoardingLevel == MoveLesson && due != null)
            ArrowTrackMoving();
        else if (!FullySlow)
            (elementToTrack, trackTimer) = (null, 0);
        UpdateArrow();
    }

    void ShowHint(string? hint)
    {
        shownHint = hint;

        // The squad may have nobody, or nobody left, who can do what the hint asks for.
        if (hint == null || (OnBoardingLevel == SwapLesson && FindReserve() == null)
            || (OnBoardingLevel == SkillLesson && FindSkilled() == null)
            || (OnBoardingLevel == ColourLesson && FindBetterMember() == null))
            hintBox.Hide();
        else
            hintBox.Show(TextManager.Msg(hint));
        if (hint != null && hint == slowHint)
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
            case SwapLesson:
                ArrowTrack((FindBetterMember() ?? FindReserve())?.Card.GetButton(), AboveCard);
                break;
            case SkillLesson:
                ArrowTrack(FindSkilled()?.SkillButton.GetUIButton(), BelowSkill);
                break;
            case ColourLesson:
                ArrowTrack(FindBetterMember()?.Card.GetButton(), AboveCard);
                break;
        }
    }

    SquadSlot? FindBetterMember() => SquadTargetColour == DamageElement.Undefined || ActiveMemberHasTargetColour
        ? null
        : Array.Find(slots, slot => slot.IsAlive && slot.Card.GetAttackColour() == SquadTargetColour);

    /// <summary>Rather one that strikes, for nobody may be hurt yet, and rather one in reserve.</summary>
    SquadSlot? FindSkilled() => slots.Where(slot => slot is { IsAlive: true, HasSkillButton: true })
        .OrderByDescending(slot => slot.SkillStrikes).ThenBy(slot => slot.IsActive).FirstOrDefault();

    /// <summary>The first who can still be called.</summary>
    SquadSlot? FindReserve() => Array.Find(slots, slot => slot is { IsAlive: true, IsActive: false });

    void UpdateTimeWarning()
    {
        var seconds = (int)MissionManager.GetLevelTime();
        if (HasHints || seconds == announcedSecond || seconds is not (WarnAtSeconds - 1 or (>= 1 and <= CountdownFrom)))
            return;

        announcedSecond = seconds;
        Audio.Post("Hud/Time_Short");
        if (seconds > CountdownFrom)
            hintBox.Show(TextManager.Msg("TUTORIALINGAME_30Seconds"), seconds: 2);
        else
            hintBox.Show(seconds.ToString(), seconds: 1);
    }
}
