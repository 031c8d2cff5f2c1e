/*
 * Plays the result of a mission as scenes that follow one another, from the caption over stars and
 * damage, or the health of a hurt boss, to the button. UpdateStages_Async starts a stage, then
 * calls Update once a frame until StageComplete is true, or ends it early through ForceSkip. The
 * plain stages poll a timeline range in Update; the counting ones start a routine on the hud that
 * sets StageComplete as its last step. They share the hud's timelines, texts and counting sound,
 * so a counting stage that is cut short has to stop its routine and put up the final values
 * itself.
 */
namespace Dravon;

public sealed partial class HUD_MissionComplete
{
    /// <summary>One scene of the screen.</summary>
    abstract class MCStage
    {
        /// <summary>
        /// The stage loop tests this before each Update, so a stage that never sets it holds up the
        /// whole screen until a tap skips it.
        /// </summary>
        public bool StageComplete { get; protected set; }

        public abstract void Start();

        public virtual void Update()
        {
        }

        public virtual void Release()
        {
        }

        /// <returns>Whether the same tap may also skip the next stage.</returns>
        public abstract bool ForceSkip();

        /// <summary>A range that the timeline lacks is over at once.</summary>
        protected static bool IsOver(TimelineController timeline, string range) =>
            timeline.RangeLength(range) == 0 || timeline.RangeComplete(range);

        /// <summary>
        /// The range starts when this is called, not when the result is yielded, so a caller can
        /// start it, do other work and wait later. A range of length 0 lets the wait end at once.
        /// </summary>
        protected static Wait Play(TimelineController timeline, string range)
        {
            timeline.PlayRange(range);
            return Wait.While(() => !IsOver(timeline, range));
        }
    }

    sealed class MCStage_WinLoseText(
        HUD_MissionComplete hud, bool win, bool bossIsHurt, LevelController.LevelExitReason exitReason) : MCStage
    {
        /// <summary>
        /// True if time ran out and no boss was hurt. The caption then gives the reason itself, and
        /// Start leaves the line below it empty.
        /// </summary>
        bool SaysWhy => exitReason == LevelController.LevelExitReason.MissionFail_timeOut && !bossIsHurt;

        /// <summary>
        /// The hurt boss is tested first: a raid that ran out of time after wounding him reads as
        /// progress, not as a failure.
        /// </summary>
        string LoseText => bossIsHurt ? "MISSIONEND_MissionProgress"
            : SaysWhy ? "MISSIONCOMPLETE_FailTimeOut"
            : "MISSIONCOMPLETE_Fail";

        string Advice => exitReason switch
        {
            LevelController.LevelExitReason.MissionFail_squadDead when !SquadController.Instance.GetForceKillSquad() =>
                AdviceOnBuilding,
            LevelController.LevelExitReason.MissionFail_timeOut => TextManager.Msg("MFAIL_Advice_TimeOut"),
            _ => "",
        };

        /// <summary>How to stand up to the building that sent the squad home.</summary>
        static string AdviceOnBuilding
        {
            get
            {
                // Without a building, or without its definition, there is nothing to advise on and
                // the line stays empty.
                if (DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: false).Alive is not { } building
                    || building.GetBuildingCardDefinition() is not { } definition)
                    return "";

                // There it was the boss, who stands before it.
                if (definition.IsHeadquarters && MissionManager.PreviousMissionInstance is { IsBossMission: true })
                    return TextManager.Msg("MFAIL_Advice_Any");

                // The rest of the ID selects the text: a base of "buildingmortar" would give the
                // key "MFAIL_Advice_mortar". If that key has no message, the general advice takes
                // its place.
                var kind = FriendlyIDs.Base(definition.FriendlyID).Replace("building", "", StringComparison.Ordinal);
                var own = $"MFAIL_Advice_{kind}";
                var advice = TextManager.Msg(TextManager.GetHasMessage(own) ? own : "MFAIL_Advice_Any");
                return TextManager.Msg(
                    "MFAIL_Advice", ("<BUILDING>", TextManager.Msg(definition.Name)), ("<ADVICE>", advice));
            }
        }

        public override void Start()
        {
            hud.UiGrid_WinText.SetDrawn(win);
            hud.UiGrid_LooseText.SetDrawn(!win);
            hud.UiTextBlock_win.Text = TextManager.Msg("MISSIONCOMPLETE_Victory");
            hud.UiTextBlock_lose.Text = TextManager.Msg(LoseText);
            hud.UiTextBlock_why.Text = SaysWhy ? "" : MissionManager.MissionFailureReasonText;
            hud.UiTextBlock_advice.Text = Advice;
            // Progress against a boss is shown in the colour of a victory, though it uses the
            // caption of a defeat.
            if (bossIsHurt)
                hud.UiTextBlock_lose.FontColour = hud.UiTextBlock_win.FontColour;
            hud.TimelineWinLose.PlayRange("Show");
        }

        public override void Update() => StageComplete = IsOver(hud.TimelineWinLose, "Show");

        /// <summary>
        /// The timeline is left to play on under the next stages; only the waiting ends.
        /// </summary>
        public override bool ForceSkip() => StageComplete = true;
    }

    sealed class MCStage_EmptyStars(HUD_MissionComplete hud) : MCStage
    {
        public override void Start() => hud.TimelineStars.PlayRange("RangeStars0");

        public override void Update() => StageComplete = IsOver(hud.TimelineStars, "RangeStars0");

        public override bool ForceSkip()
        {
            // The jump to the end leaves the empty stars in place for the stage that fills them.
            hud.TimelineStars.SetToEndOfRange("RangeStars0");
            return StageComplete = true;
        }
    }

    /// <summary>A boss who still stands has no stars to give. In their place his bar shows what he has lost.</summary>
    sealed class MCStage_HurtBoss(HUD_MissionComplete hud, MissionInstance raid, bool holdOnCompletion) : MCStage
    {
        const float CountSeconds = 1.5f, PauseToRead = 1;

        Routine? updateCR;

        public override void Start()
        {
            hud.UiGrid_boss.SetDrawn(true);
            hud.UiTextBlock_damageTitle.TextManagerMessage = "MISSIONCOMPLETE_BossDamage";
            Show(0);
            updateCR = hud.Run(CountUp());
        }

        public override bool ForceSkip()
        {
            // The routine is stopped before the final values are written, so it can't put a lower
            // count over them in a later frame. Stopping the sound does no harm if the count had
            // not begun, since StopCollectFX ignores a count of zero.
            hud.Stop(updateCR);
            hud.StopCollectFX();
            Show(1);
            hud.TimelineTotalDamage.SetToEndOfRange(holdOnCompletion ? "Show" : "Hide");
            return StageComplete = true;
        }

        Steps CountUp()
        {
            yield return Play(hud.TimelineTotalDamage, "Show");
            hud.PlayCollectFX();
            for (var elapsed = 0f; elapsed < CountSeconds;)
            {
                elapsed += Clock.Delta;
                // The last frame mostly overshoots the 1.5 seconds; the cap makes it land on
                // exactly 1, the full damage.
                Show(MathF.Min(1, elapsed / CountSeconds));
                yield return Wait.EndOfFrame;
            }

            hud.StopCollectFX();
            yield return Wait.Seconds(PauseToRead);
            if (!holdOnCompletion)
                yield return Play(hud.TimelineTotalDamage, "Hide");
            StageComplete = true;
        }

        void Show(float counted)
        {
            var damage = raid.BossDamage * counted;
            // Damage counts from the health the boss had at the start of this mission, but the bar
            // is a share of his full health. With 1000 in full, 800 at the start and 300 damage,
            // it falls from 0.8 to 0.5.
            var left = (raid.InitialBossHealth - damage) / raid.BossHealth;
            hud.UiTextBlock_totalDamagePercent.Text = MenuMode_Helpers.FormatNumber((int)damage);
            hud.UiImage_bossHealth.FillAmount = left;
            // Rounding up keeps a living boss above zero: a share of 0.004 reads as 1, not 0.
            hud.UiTextBlock_bossHealth.Text = TextManager.Msg(
                "MODALMISSIONDIALOG_RaidBoss_BossHealthRemaining", ("<VALUE>", (int)MathF.Ceiling(left * 100)));
        }
    }

    /// <param name="numStars">In halves.</param>
    /// <param name="holdOnCompletion">No loot follows, so the damage stays on the screen.</param>
    sealed class MCStage_StarsAndDamage(HUD_MissionComplete hud, int numStars, int totalDamage, bool holdOnCompletion)
        : MCStage
    {
        /// <summary>
        /// One per cent of damage counts as 250 points for CountingTime, so that damage fills a
        /// time within the same limits as other amounts.
        /// </summary>
        const float ScoreOfOnePercent = 250, PauseWithoutStars = 0.75f, PauseToRead = 0.4f;

        Routine? updateCR;
        /// <summary>
        /// No real percentage is -1, so the first ShowDamage(0) does write its text.
        /// </summary>
        int shownDamage = -1;

        /// <summary>
        /// Half stars round up to the range of the next whole star: 1 and 2 give RangeStars1, 3
        /// gives RangeStars2, 6 gives RangeStars3.
        /// </summary>
        string StarRange => $"RangeStars{(numStars + 1) / 2}";

        public override void Start()
        {
            ShowDamage(0);
            updateCR = hud.Run(CountUp());
        }

        public override bool ForceSkip()
        {
            hud.ShowStars(numStars);
            hud.TimelineStars.SetToEndOfRange(StarRange);
            ShowDamage(totalDamage);
            hud.TimelineTotalDamage.SetToEndOfRange(holdOnCompletion ? "Show" : "Hide");
            hud.Stop(updateCR);
            hud.StopCollectFX();
            return StageComplete = true;
        }

        Steps CountUp()
        {
            yield return Play(hud.TimelineTotalDamage, "Show");

            var stars = hud.TimelineStars;
            hud.ShowStars(numStars);
            // The stars start here and play while the damage counts; the routine waits for them
            // only after the count. Without stars there is no range to play, and a single frame
            // stands in.
            var starsOver = numStars > 0 ? Play(stars, StarRange) : Wait.Frame;
            hud.PlayCollectFX();
            var time = hud.CountingTime(totalDamage * ScoreOfOnePercent);
            for (var elapsed = 0f; elapsed < time;)
            {
                elapsed += Clock.Delta;
                ShowDamage((int)MathF.Round(totalDamage * MathF.Min(1, elapsed / time)));
                yield return Wait.EndOfFrame;
            }

            hud.StopCollectFX();
            yield return starsOver;

            // Fewer stars take as long as three would.
            yield return Wait.Seconds(
                numStars == 0 ? PauseWithoutStars
                : MathF.Max(PauseToRead, stars.RangeLength("RangeStars3") - stars.RangeLength(StarRange)));
            // If loot follows, the panel has to make room for it before the stage is over.
            if (!holdOnCompletion)
                yield return Play(hud.TimelineTotalDamage, "Hide");
            StageComplete = true;
        }

        void ShowDamage(int percent)
        {
            // The count calls this each frame, but the text is only rebuilt when the whole number
            // changes.
            if (percent != shownDamage)
                (shownDamage, hud.UiTextBlock_totalDamagePercent.Text) = (percent, MenuMode_Helpers.FormatPercentage(percent));
        }
    }

    sealed class MCStage_BlueButton(HUD_MissionComplete hud, bool win) : MCStage
    {
        const float AutoAdvanceTime = 45;

        float currentTime = AutoAdvanceTime;

        public override void Start()
        {
            hud.Run(Show());
            // From here on, OnStep passes a key press on to the button. Release takes it back.
            hud.awaitsContinue = true;
        }

        public override void Update()
        {
            // The time runs only while the window is in front and nothing was pressed, so a player
            // who switches away does not find the screen gone. The press is cleared below, so that
            // it counts once.
            StageComplete = hud.continuePressed || (!Window.InBackground && (currentTime -= Clock.Delta) <= 0);
            hud.continuePressed = false;
        }

        /// <summary>
        /// The refusal ends a run of skips: the tap that rushed through the earlier stages can't
        /// also press the button.
        /// </summary>
        public override bool ForceSkip() => false;

        Steps Show()
        {
            yield return Play(hud.TimelineBlueButton, "Show");

            // Behind the button, whoever fell goes home: his limbs would stick out below it.
            if (!win)
                SquadController.Instance.EnableSingleSquadMember(-1);
        }
    }
}
