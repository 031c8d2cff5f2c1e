namespace Dravon;

public sealed partial class MenuMode_QuestEvent
{
    sealed partial class InfoPanel
    {
        /// <summary>Two cartels side by side, above what the winners and the losers get.</summary>
        sealed class CartelProgressPanel(UIElement uiBase)
        {
            const int CardsOfASide = 3, LeastMaximum = 600;

            /// <summary>An example of a match, for a player whose cartel is in none.</summary>
            static readonly MetaCartelLBSlot[] Example =
            [
                new() { CartelName = new("Divide by Zero"), CartelIcon = 1, Value = 450, Value2 = 123456 },
                new() { CartelName = new("XP Donations"), CartelIcon = 2, Value = 380, Value2 = 123456 },
            ];

            readonly RewardCard[] winnerMiniCards = BindCards(uiBase.Host.Need("Border: Winner Reward"));
            readonly RewardCard[] loserMiniCards = BindCards(uiBase.Host.Need("Border: Loser Reward"));

            /// <param name="match">A board of two: the player's cartel and its rival.</param>
            public void Show(TimedEvent info, MetaCartelLB? match)
            {
                var isReal = match is { TopN: [_, _], OurPosition: 0 or 1 };
                var (left, right) = isReal
                    ? (match!.TopN![match.OurPosition], match.TopN[1 - match.OurPosition])
                    : (Example[0], Example[1]);
                var maximum = Math.Max(Math.Max(left.Value, right.Value), LeastMaximum);
                // Where the short form would hide who leads, both stand in full.
                var inFull = MenuMode_Helpers.FormatNumberToMinimal(left.Value)
                    == MenuMode_Helpers.FormatNumberToMinimal(right.Value);
                Populate(uiBase.Host.Need("Grid: Cartel Left"), left, maximum, inFull);
                Populate(uiBase.Host.Need("Grid: Cartel Right"), right, maximum, inFull);
                if (!isReal)
                {
                    foreach (var side in (string[])["Grid: Cartel Left", "Grid: Cartel Right"])
                        uiBase.Host.Need(side).Need<UITextBlock>("TextBlock: Tiebreaker").Text =
                            TextManager.Msg("QUESTEVENT_Example");
                }

                Populate(winnerMiniCards, info.Rewards[0]);
                Populate(loserMiniCards, info.Rewards.ElementAtOrDefault(1));
                uiBase.SetDrawn(true);
            }

            public void ResetContent()
            {
                foreach (var card in winnerMiniCards.Concat(loserMiniCards))
                    card.CleanUp();

                uiBase.SetDrawn(false);
            }

            static RewardCard[] BindCards(SceneObject holder) =>
                [.. Enumerable.Range(1, CardsOfASide).Select(number => new RewardCard(holder.Need($"Card {number}")))];

            static void Populate(RewardCard[] cards, TimedEvent.RewardInfo? tier)
            {
                var rewards = tier?.GetDisplayRewards() ?? [];
                foreach (var (index, card) in cards.Index())
                    card.Populate([.. rewards.Skip(index).Take(1)], first: 0);
            }

            static void Populate(SceneObject item, MetaCartelLBSlot cartel, long maximum, bool inFull)
            {
                item.Need<UISystemText>("SystemText: Cartel Name").Text = $"{cartel.CartelName}";
                item.Need<UIImage>("Image: Cartel Icon").AtlasSprite =
                    MenuMode_Helpers.GetCartelIconFromIndex(cartel.CartelIcon);

                var progressBar = new XUIProgressBar();
                progressBar.Bind(item.Need<UIElement>("Progress Bar"), "<VALUE>", useMinimalNumbers: !inFull);
                progressBar.SetRange(0, maximum);
                progressBar.SetValue(cartel.Value);
                progressBar.Update();

                item.Need<UITextBlock>("TextBlock: Tiebreaker").Text = TextManager.Msg(
                    "QUESTEVENT_Progress_TiebreakerLeaderboard",
                    ("<VALUE>", MenuMode_Helpers.FormatNumber(cartel.Value2)));
            }
        }
    }
}
