/*
 * Presents the result of the previous mission. Show fills in the texts and stars, builds the
 * reward rows and then starts Present, which waits for the icons to count out, reveals the button
 * and, after a PVP mission, plays the day's stars. Meanwhile OnStep updates the icons and swings
 * the whole screen while a shake lasts. Pressing the button sets SequenceComplete, by which other
 * code can tell that the screen is done with.
 */
using EventAnswer = QOR.TimelineEventCallbackData.ReturnType;

namespace Dravon;

/// <summary>A result with rows of icons and the day's stars, for a level that shows it instead of the usual one.</summary>
public sealed partial class HUD_3DMissionComplete : HUD_ElementBase
{
    const string CountingSound = "Hud/Resource/Increment_Item_Loop";
    const int FullBar = 10;
    const float ShakesPerSecond = 8, HeldStarsSeconds = 2, WonStarsSeconds = 2.8f;

    public UIRoot UiRoot = null!;
    public UIButton UiButtonAdvance = null!;
    public UITextBlock UiTextBlockWin = null!, UiTextBlockloose = null!, UiTextBlockDamageAmount = null!;
    public UIGrid? GridDStars;

    /// <summary>The mission's three stars; the bar's ten that were held before; and the layers of those won now.</summary>
    public List<UIImage> ImageStars = [], ImageDStarsFilled = [], ImageDStars = [], ImageMDStars = [], ImageMGDStars = [];

    public TimelineController? MainTimelineController, StarsTimelineController;
    public TimelineController? RaidStarsInitTimeline, RaidStarsTimelineController, RaidStarsCompleteTimeline;
    public float SmallShakeTime = 0.75f, SmallShakeMagnitude = 20, LargeShakeTime = 0.75f, LargeShakeMagnitude = 20;

    readonly XUIButton xuiButtonAdvance = new();
    /// <summary>
    /// A shake is over when its time equals its duration; starting both at 1 means rest and avoids
    /// dividing by zero.
    /// </summary>
    float shakeTime = 1, shakeDuration = 1, shakeMagnitude;

    public static HUD_3DMissionComplete? Instance => SceneObject.All<HUD_3DMissionComplete>().LastOrDefault();

    [Runtime]
    public bool SequenceComplete { get; set; }

    protected override void OnStep()
    {
        // The swing fades evenly to nothing: with magnitude 20 over 0.75 seconds it first peaks
        // after 1/32 second, at about 19, and is 0 at the end.
        var swing = MathF.Sin(shakeTime * MathF.Tau * ShakesPerSecond) * shakeMagnitude;
        UiRoot.Offset = new(0, (1 - shakeTime / shakeDuration) * swing);
        shakeTime = MathF.Min(shakeTime + Clock.Delta, shakeDuration);
        foreach (var icon in rewardIcons)
            icon.Update();
    }

    public override void Show(bool bShow)
    {
        (IsShowing, SequenceComplete) = (bShow, false);
        // Ends a sequence left from an earlier call, so that two never run side by side.
        StopAll();
        GridDStars.Alive?.SetDrawn(false);
        // Set before the range is played, so that events at its very start are heard.
        MainTimelineController.Alive?.EventCallback = EventCallback_Main;
        MainTimelineController.Alive?.PlayRange("[rg:2]");
        if (!bShow)
            return;

        var (win, mission) = (MissionManager.MissionWin(), MissionManager.PreviousMissionInstance ?? new());
        var (damage, halves) = HUD_MissionComplete.CalculateDamageAndStars(mission);
        xuiButtonAdvance.Bind(UiButtonAdvance, OnButtonAdvance, XUIButton.StateType.AnimateBorderColours);
        xuiButtonAdvance.InstallEventHandlers();
        UiButtonAdvance.SetDrawn(false);
        UiTextBlockWin.SetShown(win);
        UiTextBlockloose.SetShown(!win);
        (win ? UiTextBlockWin : UiTextBlockloose).Text = TextManager.Msg($"MISSIONCOMPLETE_{(win ? "Victory" : "Fail")}");
        UiTextBlockDamageAmount.Text = MenuMode_Helpers.FormatPercentage(damage);
        // In PVP, stars are counted in halves: 3 halves make the second star (index 1, as 2 * 1 +
        // 1 = 3) a half one, and the range below is RangeStars2. Otherwise the number is used as
        // whole stars.
        foreach (var (i, star) in ImageStars.Index())
            star.AtlasSprite = mission.IsPVPMission && halves == 2 * i + 1 ? "Image_StarHalf" : "Image_Star";
        StarsTimelineController.Alive?.PlayRange($"RangeStars{(mission.IsPVPMission ? (halves + 1) / 2 : halves)}");
        // Must precede Present, which would take an empty list of icons for a finished count.
        CreateRows(mission, win);
        UiRoot.ForceUpdate();
        Run(Present(mission));
    }

    public void ShakeCamera(float time, float magnitude) => (shakeTime, shakeDuration, shakeMagnitude) = (0, time, magnitude);

    static string? NameOf(TimelineEventCallbackData data) => data.TimelineEvent.Alive?.Name;

    /// <summary>
    /// The lower bound is included and the upper is not: 4 and 7 draw the stars at 4, 5 and 6. If
    /// the bounds meet, all are hidden.
    /// </summary>
    static void ShowBetween(List<UIImage> stars, int above, int upTo)
    {
        foreach (var (i, star) in stars.Index())
            star.SetDrawn(i >= above && i < upTo);
    }

    EventAnswer EventCallback_Main(TimelineEventCallbackData data)
    {
        if (NameOf(data) == "Event_CameraShakeLarge")
            ShakeCamera(LargeShakeTime, LargeShakeMagnitude);
        return EventAnswer.Continue;
    }

    void OnButtonAdvance(UIControl button)
    {
        Audio.Post("Hud/Select");
        SequenceComplete = true;
        // A second press does nothing; the next Show installs the handlers again.
        xuiButtonAdvance.RemoveEventHandlers();
    }

    Steps Present(MissionInstance mission)
    {
        var sounding = false;
        while (rewardIcons.Exists(icon => !icon.Complete))
        {
            // Posted once, when the first icon begins to count; if posting fails it is tried again
            // in the next frame.
            sounding = sounding || (rewardIcons.Exists(icon => icon.IsUpdatingScore) && Audio.Post(CountingSound));
            // A touch finishes all icons together, so the loop ends on the next frame.
            if (InputManager.TouchBegan(0))
                rewardIcons.ForEach(icon => icon.ForceComplete());
            yield return Wait.Frame;
        }

        Audio.Post(CountingSound, action: AudioAction.Stop);
        // Drawn before the day's stars are played, so nobody has to sit through them.
        UiButtonAdvance.SetDrawn(true);
        if (!mission.IsPVPMission)
            yield break;

        var profile = ProfileManager.Instance;
        var today = profile.GetServerTime().Date;
        // Stars held on another day no longer count, and the bar starts empty.
        var held = mission.PlayerPvpStarsDT.Date == today ? mission.PlayerPvPStars : 0;
        var total = profile.Rules.StarsOn(today);
        ShowBetween(ImageDStarsFilled, 0, held);
        GridDStars.Alive?.SetDrawn(true);
        RaidStarsInitTimeline.Alive?.PlayRange("Play");
        yield return Wait.Seconds(HeldStarsSeconds);

        foreach (var layer in (List<UIImage>[])[ImageDStars, ImageMDStars, ImageMGDStars])
            ShowBetween(layer, held, total);
        // Each range serves two numbers of held stars: 0 and 1 give RangeStars1, 8 and 9 give
        // RangeStars5. A bar that was already full has none to play.
        if (held < FullBar)
            RaidStarsTimelineController.Alive?.PlayRange($"RangeStars{held / 2 + 1}");
        yield return Wait.Seconds(WonStarsSeconds);

        if (total >= FullBar)
            RaidStarsCompleteTimeline.Alive?.PlayRange("Play");
    }
}
