using EventAnswer = QOR.TimelineEventCallbackData.ReturnType;
using JumpAnswer = QOR.TimelineJumpCallbackData.ReturnType;

namespace Dravon;

/// <summary>An element whose timeline plays "intro", loops by a backward jump until told to go on, and ends it.</summary>
/// <remarks>Any event of the timeline counts as its end. Whoever makes the element registers it.</remarks>
public class HUD_TimelineController : HUD_ElementBase
{
    public enum ContinueBehaviour
    {
        ContinueOnLoopEnd,
        JumpToRangeAnytime,
        JumpToRangeAnytimeAfterLoop,
        JumpToRangeAfterIntro,
    }

    /// <summary>It is shown by playing "intro" and hidden by leaving the loop, not by switching it off.</summary>
    public bool UseIntroLoopExit;

    [AlsoNamed("continueBehaviour")]
    public ContinueBehaviour OnContinue;

    public string ContinueJumpToRange = "", ContinueJumpIntroRange = "";
    public bool DestroyOnEndOfTimeline, DisableOnEndOfTimeline;

    /// <summary>So long after the start it leaves the loop by itself; never, unless above 0.</summary>
    public float AutomaticContinueloopTime = -1;

    TimelineController? timelineController;
    bool doneFirstLoop, continueJumpOnIntroExit, loopContinue;
    float loopTimeCount;

    protected override void OnStarted()
    {
        SetupTimeLineAndController();
        (loopContinue, loopTimeCount) = (false, 0);
    }

    protected override void OnStep()
    {
        if (timelineController == null)
        {
            SetupTimeLineAndController();
            return;
        }

        loopTimeCount += Clock.Delta;
        loopContinue |= AutomaticContinueloopTime > 0 && loopTimeCount > AutomaticContinueloopTime;
        if (continueJumpOnIntroExit && !IsRangePlaying(ContinueJumpIntroRange))
        {
            PlayRange(ContinueJumpToRange);
            continueJumpOnIntroExit = false;
        }
    }

    public override void Show(bool bShow)
    {
        IsShowing = bShow;
        if (timelineController == null)
            SetupTimeLineAndController();

        if (UseIntroLoopExit && !bShow)
        {
            Host.Active = true; // so that the exit can play
            StopHUD();
            return;
        }

        if (UseIntroLoopExit)
            StartHUD(forceTimelineReassess: false);
        timelineController.Alive?.Host.Active = bShow;
    }

    public override bool Activate(bool active) => (UseIntroLoopExit && !active) || base.Activate(active);

    public void SetupTimeLineAndController()
    {
        timelineController = Host.Below<TimelineController>(inactive: false);
        timelineController.Alive?.JumpCallback = LoopControlCallback;
        timelineController.Alive?.EventCallback = EventControlCallback;
    }

    public void ClearTimelineController() => timelineController = null;

    public bool IsRangePlaying(string range) => timelineController.Alive?.ActiveRange?.Identifier == range;

    public void PlayRange(string range) => timelineController.Alive?.PlayRange(range);

    public void StartHUD(bool forceTimelineReassess)
    {
        doneFirstLoop = continueJumpOnIntroExit = false;
        if (forceTimelineReassess || timelineController == null)
            SetupTimeLineAndController();
        if (timelineController == null)
            return;

        (loopContinue, loopTimeCount) = (false, 0);
        PlayRange("intro");
    }

    public void StopHUD() => LoopContinue(true);

    public void LoopContinue(bool goOn)
    {
        loopContinue = goOn;
        if (!goOn || ContinueJumpToRange == "")
            return;

        if (OnContinue == ContinueBehaviour.JumpToRangeAnytime
            || (OnContinue == ContinueBehaviour.JumpToRangeAnytimeAfterLoop && doneFirstLoop))
            PlayRange(ContinueJumpToRange);
        else if (OnContinue == ContinueBehaviour.JumpToRangeAfterIntro && ContinueJumpIntroRange != "")
            continueJumpOnIntroExit = true;
    }

    JumpAnswer LoopControlCallback(TimelineJumpCallbackData jump)
    {
        doneFirstLoop = true;
        return loopContinue ? JumpAnswer.IgnoreJump : JumpAnswer.ProcessJump;
    }

    EventAnswer EventControlCallback(TimelineEventCallbackData end)
    {
        if (DestroyOnEndOfTimeline)
        {
            end.TimelineController.Time = 0;
            Pooled.Release(Host);
        }
        else if (DisableOnEndOfTimeline)
        {
            Host.Active = false;
        }

        return EventAnswer.Continue;
    }
}
