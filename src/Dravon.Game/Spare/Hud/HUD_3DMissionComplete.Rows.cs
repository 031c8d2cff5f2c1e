/*
 * Sorts what a mission brought into rows of resources, medals, loot and league bonus, and turns
 * each entry into an icon. CreateRows makes the lists and passes them on one by one; each row
 * returns the lead for the next, so that the rows overlap in time. Every icon then waits out its
 * delay, plays its timeline and counts up once an event allows it. OnStep drives the icons, and
 * Present waits until all are complete.
 */
using Goods = (string ID, int Amount);

namespace Dravon;

public sealed partial class HUD_3DMissionComplete
{
    const int MostInRow = 6;

    public SceneObject IconPrefab = null!, MedalPrefab = null!, LootPrefab = null!, BonusPrefab = null!;
    public float InitialRewardsDelay = 1, InterRewardsDelay = 1;

    /// <summary>A row starts when so much of the time to the end of the row before has passed.</summary>
    public float RewardRowDelayScale = 0.5f;

    readonly List<RewardIcon> rewardIcons = [];

    /// <returns>Empty for a type of card that has none.</returns>
    public static string GetRewardAtlasSprite(string type) => MetaConstsManager.MetaConsts.RewardHUDAtlasMapping
        .FirstOrDefault(entry => Pairs.Name(entry) == type) is { } mapping ? Pairs.Value(mapping) : "";

    public static string IconRevealAudio(string friendlyID) => friendlyID switch
    {
        Commodities.Oil => "Hud/Resource/Collect_Oil",
        Commodities.Elixir => "Hud/Resource/Collect_Elixir",
        Commodities.Gem => "Hud/Resource/Collect_Gems",
        _ when Commodities.Medals.Contains(friendlyID) => "Hud/Mission_Rewards_Medal",
        _ => "Hud/Resource/Collect_Gold",
    };

    void CreateRows(MissionInstance mission, bool win)
    {
        var (profile, tunables) = (ProfileManager.Instance, MetaConstsManager.MetaConsts);
        var raw = profile.RawRewards?.Raw ?? [];
        var league = mission.IsPVPMission && win
            ? LeaderboardUIManager.Instance.GetLeagueInfo(mission.PlayerPersonalLeague)
            : null;
        List<Goods> bonus = league == null
            ? []
            : [(Commodities.Gold, league.WinGold), (Commodities.Elixir, league.WinElixer), (Commodities.Oil, league.WinOil)];
        // Without any bonus left, its frame is hidden and the league pictures are not touched.
        bonus.RemoveAll(goods => goods.Amount < 1);

        // The bonus is taken out of the raw amount so that it is not shown twice: 500 raw gold
        // with a bonus of 200 shows 300 here and 200 in the bonus row. Where no bonus matches,
        // Find yields a default entry with amount 0.
        List<Goods> resources = [.. tunables.RewardHUDFilterResource.Where(raw.ContainsKey)
            .Select(id => (id, Math.Max(0, raw[id] - bonus.Find(goods => goods.ID == id).Amount)))];
        // Lost trophies, a negative number, get an icon too; only zero is left out.
        if (mission.IsPVPMission && profile.ProceedEndMission is { TrophiesWon: not 0 and var trophies })
            resources.Add((Commodities.Trophy, trophies));
        List<Goods> medals =
            [.. raw.Where(paid => Commodities.Medals.Contains(paid.Key)).Select(paid => (paid.Key, paid.Value))];
        // Cards of one type share an icon that counts them. The ID is already the name of a sprite
        // here, not the type.
        List<Goods> loot = [.. profile.NewCards.Select(card => card.Type)
            .Where(type => tunables.RewardHUDFilterLootTypes.Contains(type))
            .CountBy(type => type).Select(count => (GetRewardAtlasSprite(count.Key), count.Value))];

        // Has to be emptied along with the panels, or OnStep would go on updating icons whose
        // objects are destroyed.
        rewardIcons.Clear();
        var lead = CreateRewardIcons(resources, IconPrefab, "StackPanel:ResourceItems", "Grid:ResourceItems", 0);
        lead = CreateRewardIcons(medals, MedalPrefab, "Grid:MedalItems", "Grid:Medals", lead);
        lead = CreateRewardIcons(loot, LootPrefab, "Grid:SpecialItems", "Grid:SpecialLoot", lead);
        // Doubling undoes the default scale of 0.5: if the loot row's delay ended at 3 seconds,
        // lead is 1.5 and the bonus gets 3, so it starts after that row rather than halfway
        // through.
        CreateRewardIcons(bonus, BonusPrefab, "StackPanel:BonusItems", "Grid:Bonus", 2 * lead);
        if (bonus.Count == 0)
            return;

        MenuMode_Helpers.GetLeagueIconsFromIndex(mission.PlayerPersonalLeague, out var major, out var minor);
        Host.Below<UIImage>("Image:League").Alive?.AtlasSprite = major;
        Host.Below<UIImage>("Image:LeagueMinor").Alive?.AtlasSprite = minor;
    }

    /// <returns>The lead of the next row.</returns>
    float CreateRewardIcons(List<Goods> row, SceneObject template, string panelName, string frameName, float lead)
    {
        // The count is capped, not the row: goods past the sixth still get icons, which land in
        // the last column.
        var (panel, count) = (Host.Need<UIPanel>(panelName), Math.Min(row.Count, MostInRow));
        panel.DestroyChildElements();
        Host.Need<UIGrid>(frameName).SetShown(count > 0);
        var delay = lead + InitialRewardsDelay;
        foreach (var (i, goods) in row.Index())
        {
            // Six columns: in an odd row each icon straddles two, so that the row is centred.
            var icon = template.Copy(panel.Host);
            // Three goods start at column 1 and take columns 1, 2 and 3 with a span of 2, so they
            // cover 1 to 4 of 0 to 5. Two goods take columns 2 and 3 with a span of 1.
            icon.Get<UIElement>().Alive?.Column = (MostInRow - count) / 2 + Math.Min(i, count - 1);
            icon.Get<UIElement>().Alive?.ColumnSpan = 1 + count % 2;
            rewardIcons.Add(new RewardIcon(this, icon, goods, delay, isLast: i == count - 1));
            delay += InterRewardsDelay;
        }

        // With the defaults, two icons from lead 0 appear at 1 and 2 seconds; the delay ends at 3,
        // so the next lead is 1.5 and that row begins at 2.5. An empty row still hands on half of
        // its lead plus the initial delay.
        return delay * RewardRowDelayScale;
    }

    /// <summary>Appears after its delay; an event of its timeline then starts the count.</summary>
    sealed class RewardIcon
    {
        const float CountSeconds = 1.5f;

        readonly SceneObject goIcon;
        readonly Goods goods;
        readonly UITextBlock scoreTextBlock;
        readonly TimelineController timelineController;
        float showDelay, currentScore;

        public RewardIcon(HUD_3DMissionComplete screen, SceneObject icon, Goods goods, float delay, bool isLast)
        {
            (goIcon, this.goods, showDelay) = (icon, goods, delay);
            scoreTextBlock = icon.Need<UITextBlock>("TextBlock:ItemAmount");
            scoreTextBlock.Text = "0";
            icon.Need<UIImage>("Image:Item").AtlasSprite = goods.ID;
            timelineController = icon.Need<TimelineController>("Timeline Controller");
            timelineController.EventCallback = data =>
            {
                // Once set it stays set, whatever events follow.
                IsUpdatingScore |= NameOf(data) == "Event_UpdateScore";
                if (isLast && NameOf(data) == "Event_CameraShakeSmall")
                    screen.ShakeCamera(screen.SmallShakeTime, screen.SmallShakeMagnitude);
                return TimelineEventCallbackData.ReturnType.Continue;
            };
        }

        public bool IsUpdatingScore { get; private set; }

        /// <summary>
        /// May compare exactly, since ForceComplete stores the amount itself. An amount of 0 is
        /// complete from the start and holds nothing up.
        /// </summary>
        public bool Complete => currentScore == goods.Amount;

        public void Update()
        {
            // The delay drops below zero just once, so the timeline and the sound start a single
            // time.
            if (showDelay >= 0 && (showDelay -= Clock.Delta) < 0)
            {
                timelineController.PlayRange("Show", forceUpdate: true);
                Audio.Post(IconRevealAudio(goods.ID), goIcon);
            }

            // The step is a share of the amount, so each count takes 1.5 seconds: 300 rises by 200
            // a second. Abs keeps the step positive for negative amounts, which count downwards.
            if (showDelay < 0 && IsUpdatingScore)
                Show(Maths.MoveTowards(currentScore, goods.Amount, Clock.Delta * Math.Abs(goods.Amount) / CountSeconds));
        }

        public void ForceComplete()
        {
            if (!Complete)
                timelineController.SetToEndOfRange("Show");
            Show(goods.Amount);
        }

        void Show(float score)
        {
            // The text is rewritten only when the whole number changes, not for each fraction.
            if ((int)score != (int)currentScore)
                scoreTextBlock.Text = MenuMode_Helpers.FormatNumber((int)score);
            currentScore = score;
        }
    }
}
