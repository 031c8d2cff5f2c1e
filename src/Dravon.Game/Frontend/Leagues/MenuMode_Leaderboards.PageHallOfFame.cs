namespace Dravon;

public sealed partial class MenuMode_Leaderboards
{
    /// <summary>The best of the seasons that have ended, then whatever the tunables list.</summary>
    sealed class PageHallOfFame(SceneObject root) : PageBase(root)
    {
        readonly UIStackPanel uiStackPanel = root.Need<UIStackPanel>("StackPanel");

        /// <summary>Of the list that shows; 0 without one. The next month brings another season into the hall.</summary>
        int populatedMonth;

        static UIPrefabContainer? Templates => MenuController.Instance.UiPrefabs;

        public override void Populate()
        {
            if (populatedMonth == SeasonClock.Now.Month)
                return;

            populatedMonth = SeasonClock.Now.Month;
            MenuMode_Helpers.SendBehindWait(error =>
            {
                // What the tunables list, and any seasons known from before, show without the server too.
                MenuMode_Helpers.OrShowError(null)(error);
                if (populatedMonth == 0)
                    return;

                uiStackPanel.DestroyChildElements();
                foreach (var season in ProfileManager.Instance.HallOfFame?.Seasons ?? [])
                {
                    AddHeading(SeasonTitle(season.Year, season.Month));
                    AddEntry(TextManager.Msg("LEADERBOARDS_HallOfFame_Captains"), RollOf(season.Captains));
                    AddEntry(TextManager.Msg("LEADERBOARDS_HallOfFame_Cartels"), RollOf(season.Cartels));
                }

                Array.ForEach(MetaConstsManager.MetaConsts.LeaderboardsHOF_Content, AddListed);
            }, ProfileManager.Instance.RequestHallOfFame);
        }

        public override void Update() => Populate();

        public override void CleanUp()
        {
            uiStackPanel.DestroyChildElements();
            populatedMonth = 0;
        }

        // The name comes last, so that nothing in it is taken for a gap.
        static string RollOf(MetaHallOfFame.Winner[] winners) => string.Join('\n', winners.Select((winner, index) =>
            TextManager.Msg(
                "LEADERBOARDS_HallOfFame_Line",
                ("<RANK>", index + 1), ("<VALUE>", MenuMode_Helpers.FormatNumber(winner.Trophies)),
                ("<NAME>", winner.Name))));

        /// <param name="entry">"H:" and the number of a heading, or "E:" and that of an entry.</param>
        void AddListed(string entry)
        {
            if (entry.Split(':') is not [var kind, var digits, ..] || !int.TryParse(digits, out var number))
                return;

            if (kind == "H" && Text($"HallOfFame_Heading_{number}") is { } heading)
                AddHeading(heading);
            else if (kind == "E" && Text($"HallOfFrame_Title_{number}") is { } title
                && Text($"HallOfFrame_Content_{number}") is { } content)
                AddEntry(title, content);

            static string? Text(string key) =>
                TextManager.GetHasMessage($"LEADERBOARDS_{key}") ? TextManager.Msg($"LEADERBOARDS_{key}") : null;
        }

        void AddHeading(string text) =>
            uiStackPanel.AddCopy(Templates?.PrefabLeaderboardHallOfFameHeading).Alive?
                .Need<UITextBlock>("TextBlock").Text = text;

        void AddEntry(string title, string content)
        {
            if (uiStackPanel.AddCopy(Templates?.PrefabLeaderboardHallOfFameItem).Alive is not { } item)
                return;

            item.Need<UITextBlock>("TextBlock: Title").Text = title;
            item.Need<UISystemText>("SystemText: Content").Text = content;
        }
    }
}
