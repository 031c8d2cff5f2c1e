namespace Dravon;

public partial class MenuMode_SquadMember
{
    /// <summary>The new rank's badge, and figures that count from the old rank to the new. It ends at a tap or a key.</summary>
    sealed class PromotionEffect
    {
        const float HurriedSpeed = 10;

        /// <summary>A count starts a little after its thread and ends a little before it.</summary>
        const float LevelStretch = 1.2f, FigureStretch = 1.01f;

        static readonly string[] RankElements =
            ["Privaterank", "CoporalRank", "SergentRank", "MajorRank", "ColonelRank", "GeneralRank"];

        static readonly Colour RankAhead = new(1, 1, 1, 0.25f);

        readonly TimelineController timeline;
        readonly PromotionCompleteRankBadgeItem badgeOld, badgeNew;
        readonly LevelPanel main, general, buff;
        readonly Figure hitPoints, attack;
        readonly TimelineThread eventLevel;
        int minLevel, oldMaxLevel, newMaxLevel;
        float levelShown;
        bool skip;

        public PromotionEffect(TimelineController timeline)
        {
            var host = (this.timeline = timeline).Host;
            (badgeOld, badgeNew) = (new(host, "Text: RankOLD", "Old"), new(host, "Text: RankNew", "New"));
            (main, general, buff) =
                (new(host, "Grid (1)"), new(host, "Grid StatsLocked"), new(host, "Grid GenBuffAdd"));
            (hitPoints, attack) = (new(host, "HP", "Event:Hitpoints"), new(host, "ATK", "Event:Attackpoints"));
            eventLevel = host.Need<TimelineThread>("Event:Levelbar");
        }

        public bool IsShowing => timeline.Host.Active;

        /// <param name="card">As it is after its promotion.</param>
        public void Show(MetaCard card)
        {
            var step = StepOf(card)!;
            var old = LastStepBeforeRankOf(step);
            var maxRank = SquadCardDefinition.GetMaxRank(old);
            badgeOld.PopulateForPrevious(step.Rank, card.BuffCount, maxRank);
            badgeNew.PopulateForActive(step.Rank, card.BuffCount, maxRank);
            for (var rank = 1; rank <= RankElements.Length; rank++)
            {
                var pip = timeline.Host.Need<UIImage>(RankElements[rank - 1]);
                pip.SetShown(rank <= maxRank);
                pip.VertexColour = rank <= step.Rank ? Colour.White : RankAhead;
            }

            var before = new MetaCard { FID = old.FriendlyID, PrestigeLevel = card.PrestigeLevel };
            var after = new MetaCard { FID = old.LevelUpID ?? card.FID, PrestigeLevel = card.PrestigeLevel };
            hitPoints.Begin(SquadCardDefinition.GetBoostedHP(before), SquadCardDefinition.GetBoostedHP(after));
            attack.Begin(SquadCardDefinition.GetBoostedATK(before), SquadCardDefinition.GetBoostedATK(after));
            (minLevel, newMaxLevel) = (SquadCardDefinition.GetMinLevel(step), SquadCardDefinition.GetMaxLevel(step));
            (oldMaxLevel, levelShown, skip) = (SquadCardDefinition.GetMaxLevel(old), -1, false);
            ShowLevel(0);
            main.Root.SetShown(step.Rank < maxRank);
            general.Root.SetShown(step.Rank >= maxRank && card.BuffCount == 0);
            buff.Root.SetShown(step.Rank >= maxRank && card.BuffCount > 0);

            timeline.EventCallback = PromotionCompleteTimelineEventCallback;
            timeline.GetTimeModifierComponent().TimeScale = 1;
            Restart(timeline);
        }

        public void Hide() => timeline.Host.Active = false;

        public void Hurry() => (timeline.GetTimeModifierComponent().TimeScale, skip) = (HurriedSpeed, true);

        /// <returns>Whether anything is left to count.</returns>
        public bool Count()
        {
            var level = Progress(eventLevel, LevelStretch);
            var (hp, atk) = (Progress(hitPoints.Thread, FigureStretch), Progress(attack.Thread, FigureStretch));
            ShowLevel(level);
            hitPoints.Show(hp);
            attack.Show(atk);
            return level < 1 || hp < 1 || atk < 1;
        }

        static SquadCardDefinition LastStepBeforeRankOf(SquadCardDefinition step)
        {
            var steps = CardDefinitionManager.Instance.CardDefinitions<SquadCardDefinition>();
            var reached = step;
            HashSet<SquadCardDefinition> passed = [];
            while (reached.Rank == step.Rank && passed.Add(reached)
                && steps.FirstOrDefault(earlier => earlier.LevelUpID == reached.FriendlyID) is { } previous)
                reached = previous;

            return reached;
        }

        static TimelineEventCallbackData.ReturnType PromotionCompleteTimelineEventCallback(
            TimelineEventCallbackData data) =>
            data.EventType == TimelineEvent.EventTypes.OnEnable && data.TimelineEvent.Alive?.Host.Name == "Event: End"
            && !InputManager.GoesOn
                ? TimelineEventCallbackData.ReturnType.Pause
                : TimelineEventCallbackData.ReturnType.Continue;

        float Progress(TimelineThread thread, float stretch)
        {
            if (skip || !IsShowing)
                return 1;

            var share = (timeline.Time - thread.StartTime) / (thread.EndTime - thread.StartTime);
            return float.IsFinite(share) ? Maths.Clamp((share - 0.5f) * stretch + 0.5f, 0, 1) : 0;
        }

        /// <summary>The full bar of the old rank makes room for the levels of the new one.</summary>
        void ShowLevel(float progress)
        {
            if (progress == levelShown)
                return;

            // The levels may go on from rank to rank, and then only the bar runs.
            levelShown = progress;
            var lowest = Math.Min(minLevel, oldMaxLevel);
            var text = progress < 1
                ? $"{lowest + (int)((1 - progress) * (oldMaxLevel - lowest))}/{oldMaxLevel}"
                : $"{minLevel}/{newMaxLevel}";
            var fill = Maths.Lerp(1, (float)minLevel / newMaxLevel, progress);
            foreach (var panel in (ReadOnlySpan<LevelPanel>)[main, general, buff])
                (panel.Bar.FillAmount, panel.Level.Text) = (fill, text);
        }

        sealed class LevelPanel(SceneObject effect, string name)
        {
            public UIElement Root { get; } = effect.Need<UIElement>(name);

            public UITextBlock Level { get; } = effect.Need(name).Need<UITextBlock>("TextBlock: XP");

            public UIImage Bar { get; } = effect.Need(name).Need<UIImage>("Image: XP");
        }

        /// <summary>A number into which its gain drains.</summary>
        sealed class Figure(SceneObject effect, string name, string thread)
        {
            readonly UITextBlock value = effect.Need("PromotionStats").Need<UITextBlock>($"TextBlock: {name}");
            readonly UITextBlock delta = effect.Need("PromotionStats").Need<UITextBlock>($"TextBlock: {name} delta");
            float from, gain, shown;

            public TimelineThread Thread { get; } = effect.Need<TimelineThread>(thread);

            public void Begin(float before, float after)
            {
                (from, gain, shown) = (before, after - before, -1);
                Show(0);
            }

            public void Show(float progress)
            {
                if (progress == shown)
                    return;

                var remaining = (long)MathF.Ceiling((1 - (shown = progress)) * gain);
                value.Text = MenuMode_Helpers.FormatNumber((long)MathF.Floor(from + progress * gain));
                delta.Text = remaining < 1 ? "" : $"+{MenuMode_Helpers.FormatNumber(remaining)}";
            }
        }
    }
}
