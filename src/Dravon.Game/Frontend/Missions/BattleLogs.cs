namespace Dravon;

/// <summary>How the raids by and on the player are read and shown, in the battle log and in its roundup.</summary>
public static class BattleLogs
{
    const int BattleLogVersion = 1, HeadquartersFell = 100, LastPier = 5, AllHalfStars = 6;

    /// <summary>How long nobody raids the player, null if that has no date yet; and why.</summary>
    public static (TimeSpan? Time, RaidRule.Peace Reason) TimeToNextRaid
    {
        get
        {
            var (player, troops) = (ProfileManager.Instance.Rules, ProfileManager.Instance.Troops ?? new());
            var raids = Entries(attacks: false).Select(raid => raid.TimeStamp!.Time);
            var (next, reason) = RaidRule.NextOnPlayer(player.Now, player, troops, raids);
            return (next - player.Now, reason);
        }
    }

    /// <summary>The newest first.</summary>
    public static List<MetaBattleLog> Entries(bool attacks) =>
    [
        .. (ProfileManager.Instance.BattleLog ?? [])
            .Where(entry => entry.Version == BattleLogVersion && entry.Attack == attacks)
            .OrderByDescending(entry => entry.TimeStamp?.Time),
    ];

    extension(MetaBattleLog entry)
    {
        /// <summary>Counted from 1.</summary>
        public int PierNumber => Math.Clamp(entry.PierAttacked, 0, LastPier) + 1;

        /// <summary>The island's hardest pier is worth three stars, and each one before it half a star less.</summary>
        public int HalfStars => entry.HQWin == HeadquartersFell
            ? Math.Min(AllHalfStars, LastPier - Math.Clamp(entry.MaxPier, 0, LastPier) + entry.PierNumber)
            : 0;

        /// <summary>What the raid brought, or cost, of each of the goods.</summary>
        public (string Name, int Amount)[] Loot
        {
            get
            {
                var (elixir, gold, oil) = (0, 0, 0);
                ProfileManager.ResolveCompressedResources(entry.WinProd2, ref elixir, ref gold, ref oil);
                ProfileManager.ResolveCompressedResources(entry.WinStore2, ref elixir, ref gold, ref oil);
                return [("Gold", Math.Abs(gold)), ("Oil", Math.Abs(oil)), ("Elixir", Math.Abs(elixir))];
            }
        }

        public TimeSpan Age => entry.TimeStamp?.AbsSpanFromServer() ?? TimeSpan.Zero;

        /// <summary>Fills in the opponent's name, league and cartel.</summary>
        public void ShowOpponent(SceneObject row)
        {
            MenuMode_Helpers.GetLeagueIconsFromIndex(entry.LeagueLevel, out var major, out var minor);
            var cartel = $"{entry.CartelName}";
            row.Need<UISystemText>("SystemText: Name").Text = $"{entry.Name}";
            row.Need<UISystemText>("SystemText: Cartel").Text = cartel;
            ShowSprite(row, "Image: Avatar", major);
            ShowSprite(row, "Image: Avatar Overlay", minor);
            ShowSprite(
                row, "Image: Cartel", cartel.Length > 0 ? MenuMode_Helpers.GetCartelIconFromIndex(entry.Icon) : "");
        }
    }

    static void ShowSprite(SceneObject row, string name, string sprite)
    {
        var image = row.Need<UIImage>(name);
        image.SetShown(sprite.Length > 0);
        image.AtlasSprite = sprite;
    }
}
