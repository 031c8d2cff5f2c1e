namespace Dravon;

public partial class MenuMode_SquadMember
{
    /// <summary>The panel that shows what a prestige has won.</summary>
    sealed class PrestigeEffect(TimelineController timeline)
    {
        public bool IsShowing => timeline.Host.Active;

        public void Hide() => timeline.Host.Active = false;

        public void Show(MetaCard card, SquadCardDefinition step)
        {
            var before = new MetaCard(card) { PrestigeLevel = card.PrestigeLevel - 1 };
            var panel = timeline.Host;
            Restart(timeline);
            Tell("HP", SquadCardDefinition.GetBoostedHP(before), SquadCardDefinition.GetBoostedHP(card));
            Tell("ATK", SquadCardDefinition.GetBoostedATK(before), SquadCardDefinition.GetBoostedATK(card));
            panel.Need<UITextBlock>("TextBlock (5)").Text = $"{SquadCardDefinition.GetMaxRank(step) - 1}";
            panel.Need<UITextBlock>("TextBlock: XP").Text =
                $"{SquadCardDefinition.GetMinLevel(step)}/{SquadCardDefinition.GetMaxLevel(step)}";
            panel.Need<UITextBlock>("TextBlock: Prestige").Text = $"{card.PrestigeLevel}";
            panel.Need<UIImage>("Image: XP").FillAmount = 0;

            void Tell(string figure, float old, float now)
            {
                panel.Need<UITextBlock>($"TextBlock: {figure}").Text = MenuMode_Helpers.FormatFPNumber(now);
                panel.Need<UITextBlock>($"TextBlock: {figure} delta").Text =
                    $"+{MenuMode_Helpers.FormatFPNumber(now - old)}";
            }
        }
    }
}
