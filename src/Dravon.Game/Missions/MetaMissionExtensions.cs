/*
 * Answers questions about a mission's calendar by passing the server's time to the mission's own
 * methods, so that callers need not supply a clock. Visibility and play each have their own cycle
 * and schedule, and the period methods differ only in which pair they hand on. Describe joins
 * these answers with the player's record, and Standing adds the lines for the stage the player has
 * reached.
 */
namespace Dravon;

/// <summary>A mission as this player sees it, at the server's present time.</summary>
public static partial class MetaMissionExtensions
{
    /// <summary>
    /// Read anew at each use, so two calls in a row may fall on either side of a period's end.
    /// </summary>
    static DateTime Now => ProfileManager.Instance.GetServerTime();

    extension(MetaMissionData mission)
    {
        public bool IsCartelMission() => mission.IsCartel;

        /// <summary>The first, whatever the player has reached.</summary>
        public MetaStageData? GetCurrentStage() => mission.GetStage(0);

        // The argument selects the mission's own method of the same name; without it the call
        // would come back to this one.
        public double SecondsFromStart() => mission.SecondsFromStart(Now);

        public bool IsBetweenStartAndEndDate() => mission.IsBetweenStartAndEndDate(Now);

        public ServerTime CycleTimeStamp() => mission.CycleTimeStamp(Now);

        public TimeSpan CycleTimeLeft() => mission.CycleTimeLeft(Now);

        public bool IsVisible() => mission.IsVisible(Now);

        public TimeSpan TimeUntilVisible() => mission.TimeUntilVisible(Now);

        public TimeSpan GetVisPeriodElapsed() => mission.GetPeriodElapsed(mission.VisCycle, mission.VisSched, Now);

        public TimeSpan GetVisPeriodLeft() => mission.GetPeriodLeft(mission.VisCycle, mission.VisSched, Now);

        public bool IsPlayable() => mission.IsPlayable(Now);

        public ServerTime GetPlayPeriodStart() => mission.GetPeriodStart(mission.PlayCycle, mission.PlaySched, Now);

        public TimeSpan GetPlayPeriodElapsed() => mission.GetPeriodElapsed(mission.PlayCycle, mission.PlaySched, Now);

        public TimeSpan GetPlayPeriodLeft() => mission.GetPeriodLeft(mission.PlayCycle, mission.PlaySched, Now);

        /// <summary>The calendar and the player's standing, one fact a line, for developers.</summary>
        public string Describe()
        {
            List<string> lines = [mission.Name, $"Stages : {mission.Stages.Count}"];
            lines.AddRange($"Start : {mission.StartDate}", $"End : {mission.EndDate}");
            if (mission.HasResetPeriod)
                lines.AddRange($"Cycle : {mission.CycleTimeStamp()}", $"Time left : {mission.CycleTimeLeft()}");

            // A blank record stands in for a mission without one, so the lines below need no null
            // check on it.
            var stat = ProfileManager.Instance.GetMissionStatOrBlank(mission.Hash);
            // If the mission has no stage at the player's index, the text ends with the calendar.
            if (mission.GetStage(stat.Stage) is { } stage)
                lines.AddRange(Standing(stage, stat));
            return string.Join('\n', lines);
        }
    }

    static IEnumerable<string> Standing(MetaStageData stage, MetaMissionStat stat)
    {
        // Zero is a real limit and prints "Plays left : 0"; only a result that is not zero or more
        // reads as unlimited.
        yield return stage.PlaysLeft(stat) is >= 0 and var plays ? $"Plays left : {plays}" : "Unlimited plays";
        yield return stage.WinsLeft(stat) is >= 0 and var wins ? $"Wins left : {wins}" : "Unlimited wins";
        // Null and empty differ: null means that the stage cannot be played, an empty cost that it
        // is free. For a real cost, Playable decides whether it is labelled as the price of a play
        // or of a replay.
        yield return stage.PlayCost(stat) switch
        {
            null => "UnPlayable",
            [] => "Free",
            var cost => $"{(stage.Playable(stat) ? "PlayCost" : "RePlayCost")} : {string.Join(", ", cost)}",
        };
        if (stage.Hidden(stat))
            yield return "Hidden";
    }
}
