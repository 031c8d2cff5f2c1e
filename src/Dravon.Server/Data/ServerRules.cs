namespace Dravon.Server;

/// <summary>The odds and amounts that only the server knows.</summary>
public sealed partial class ServerRules
{
    public Pack[] PackOdds = [];

    /// <summary>By the card that keeps its wait: the pack that a free one is.</summary>
    public Dictionary<string, string> FreePacks = [];

    /// <summary>How often a day the player may watch a clip for each kind of reward.</summary>
    public int ClipsPerDay;

    /// <summary>What the store gives brings guest points too.</summary>
    public float GuestPointsPerGem;

    /// <summary>By segment of the home island: the obstacles that come with its deed.</summary>
    public Dictionary<int, MetaCard[]> LandObstacles = [];

    public Barges ResourceBases = new();

    /// <summary>By the strength of the beaten captain, then by the barge's rating.</summary>
    public Dictionary<int, int[]> BargeGold = [];

    /// <summary>By rating: the pack from which a barge brings a member, if any, and how likely the rating is.</summary>
    public string[] BargePack = [];

    public int[] BargeOdds = [];

    public string[] DailyStarRewards = [];

    public Search Searches = new();

    public Raids RaidsOnPlayer = new();

    public Finds SeaFinds = new();

    public Crews Cartels = new();

    public Talk HarbourTalk = new(), CartelTalk = new();

    public Parcels Post = new();

    public Pack? FindPack(string name) => Array.Find(PackOdds, pack => pack.Name == name);

    /// <summary>Everybody whom some pack can bring.</summary>
    public IEnumerable<SquadCardDefinition> Members(CardCatalog catalog) =>
        PackOdds.SelectMany(pack => pack.Members(catalog)).Distinct();

    /// <summary>How often a resource base sends its goods home, and how many barges can wait there.</summary>
    public sealed class Barges
    {
        public int DropHours;
        public int MostDrops;

        /// <summary>From the capture to the first attack, and from each to the next.</summary>
        public int HoursOfPeace, HoursBetweenRaids;
    }

    /// <summary>How likely a rival is one strength below the player's own, level with it, or one above.</summary>
    public sealed class Search
    {
        public int[] Odds = [], OddsAfterLoss = [];
    }

    /// <summary>What befalls the island of a player who is away.</summary>
    public sealed class Raids
    {
        public int EveryHours, ShieldHours;

        /// <summary>Raids, however long the player stays away.</summary>
        public int MostWhileAway;

        /// <summary>Of each store, but never more than this part of what a raid on the raider brings.</summary>
        public int LootPercent, MostLootPercent;

        /// <summary>Of each store, in all raids of one absence.</summary>
        public int MostPercentWhileAway;

        /// <summary>Percent, of each gun in one raid.</summary>
        public int MostAmmoSpent;
    }

    /// <summary>What the invented members of cartels do, and how often.</summary>
    public sealed class Crews
    {
        /// <summary>A player who could join a cartel and has not is invited after so long.</summary>
        public int ScoutMinutes;

        public int MostAnswerMinutes;

        /// <summary>Of the player's requests to join, and of invitations to members of other cartels.</summary>
        public int AcceptPercent, DefectPercent;

        /// <summary>Between two newcomers, while the cartel is small and after that.</summary>
        public int FirstApplicantMinutes, ApplicantDays;

        public int LeaverDays, ElderAfterDays, PleaHours, TroopRequestMinutes, LastDonorMinutes, BossBlowHours;

        /// <summary>Of the boss's health, taken by a full cartel in one cycle.</summary>
        public int BossPercent;
    }

    /// <summary>How long the captains of a chat pause between two topics.</summary>
    public sealed class Talk
    {
        public float FewestMinutes = 1, MostMinutes = 1;

        /// <summary>About so many topics are found after a long absence.</summary>
        public int LinesAtOnce;
    }

    /// <summary>What the inbox gets beside the daily gift.</summary>
    public sealed class Parcels
    {
        public string[] WelcomeGift = [], SlowParcel = [];

        /// <summary>A slow parcel comes with every so many daily gifts, and opens after so many hours.</summary>
        public int SlowParcelCycles = 1, SlowParcelHours;
    }

    /// <summary>The chests and crates of the sea map.</summary>
    public sealed class Finds
    {
        /// <summary>Of the uncovered cells without an island, so many hold a chest.</summary>
        public int ChestPercent;

        /// <summary>Of what the cell cost.</summary>
        public int ChestGoldPercent;

        public int MostChestGems, DropHours, MostDrops;

        /// <summary>By commodity; a crate holds one of them.</summary>
        public Dictionary<string, int> DropPerHQLevel = [];
    }

    /// <summary>A pack holds one squad member: the weights choose the rarity, then each of it is as likely.</summary>
    public sealed class Pack
    {
        public string Name = "";

        /// <summary>
        /// The one group of members that it draws from. Without either it draws from the five colours.
        /// </summary>
        public string? Colour, Group;

        public int Common, Rare, Epic, Legendary, SuperLegendary;

        public int WeightOf(CardRarity rarity) => rarity switch
        {
            CardRarity.Unknown => 0,
            CardRarity.Common => Common,
            CardRarity.Rare => Rare,
            CardRarity.Epic => Epic,
            CardRarity.Legendary => Legendary,
            CardRarity.SuperLegendary => SuperLegendary,
        };

        /// <returns>The first step of every member that the pack can hold.</returns>
        public IEnumerable<SquadCardDefinition> Members(CardCatalog catalog) =>
            catalog.CardDefinitions<SquadCardDefinition>().Where(step =>
                step is { Level: 1, Base.PackGroup: var group } && WeightOf((CardRarity)step.RarityInt) > 0
                && ((Colour ?? Group) is { } only ? group == only : DamageElementNames.FromWord(group) >= 0));

        /// <param name="island">The mission whose prize it is: it draws from those whom the island shows.</param>
        public SquadCardDefinition? Draw(CardCatalog catalog, Rand.RandClass chance, string? island = null)
        {
            var members = Members(catalog);
            if (island != null)
            {
                var shown = IslandPrize.Members(members.Select(member => member.FriendlyID), island, catalog);
                members = members.Where(member => shown.Contains(member.FriendlyID));
            }

            var byRarity = members.GroupBy(member => (CardRarity)member.RarityInt).ToList();
            var ticket = chance.RandomInt(byRarity.Sum(equals => WeightOf(equals.Key)));
            foreach (var equals in byRarity)
            {
                ticket -= WeightOf(equals.Key);
                if (ticket < 0)
                    return equals.ElementAt(chance.RandomInt(equals.Count()));
            }

            return null;
        }
    }
}
