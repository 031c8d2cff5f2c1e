namespace Dravon.Server;

/// <summary>An invented player, as they are on their population's day.</summary>
public sealed class Captain
{
    internal const string Prefix = "captain";

    /// <summary>Above 1, so that the weak are many and the strong few.</summary>
    const double Steepness = 1.9;

    /// <summary>A captain begins at this share of their promise, and gains up to the other in their first year.</summary>
    const double StartShare = 0.85, MostGrowth = 0.3;

    const double GrowthDays = 120;

    /// <summary>Runs of luck move the trophies up and down by so many, and by this share.</summary>
    const double LuckTrophies = 25, LuckShare = 0.02;

    const int LeastVIPPoints = 300;

    readonly Population world;
    readonly float pace, luckDays, luckPhase, generosity;
    readonly int baseLevel;

    internal Captain(Population world, int number)
    {
        (this.world, Number) = (world, number);
        var chance = ChanceFor("nature");
        (pace, luckDays, luckPhase) = (chance.RandomFloat(), chance.RandomFloat(5, 19), chance.RandomFloat(MathF.Tau));
        generosity = chance.RandomFloat();
        Trophies = TrophiesOn(world.Today);

        // By the steady course, so that no base shrinks in a bad week.
        var (models, steady) = (world.Data.Opponents, SteadyTrophiesOn(world.Today));
        var index = 0;
        while (index + 1 < models.Length && steady > (models[index].Trophies + models[index + 1].Trophies) / 2.0)
            index++;
        Base = models[index];

        var (lower, upper) = steady < Base.Trophies || index + 1 == models.Length
            ? (models[Math.Max(index - 1, 0)], Base)
            : (Base, models[index + 1]);
        var between = upper == lower ? 0 : (steady - lower.Trophies) / (upper.Trophies - lower.Trophies);
        baseLevel = Math.Min((int)double.Lerp(lower.Captain, upper.Captain, between), models[^1].Captain);
    }

    public int Number { get; }

    public MetaID ID => field ??= new($"{Prefix}{Number}");

    public string Name =>
        field ??= world.NameOf(Number, world.Data.Population.FirstNames, world.Data.Population.LastNames);

    /// <summary>However small their base, members have the level that a cartel takes.</summary>
    public int Level =>
        Cartel == null ? baseLevel : Math.Max(baseLevel, world.Data.Tunables.CartelMinHeroLevel + (Number % 2));

    /// <summary>All that they have ever earned, from which screens work out the level.</summary>
    public int XP => (int)double.Lerp(world.Data.XPToReach(Level), world.Data.XPToReach(Level + 1), 0.99 * pace);

    public int Trophies { get; }

    public int League => world.Data.LeagueOf(Trophies);

    /// <summary>The level of their headquarters.</summary>
    public int Strength => Base.Strength;

    /// <summary>Most have none: a crest on nearly every captain would mean nothing.</summary>
    public int VIPPoints => (int)(Math.Pow(generosity, 6) * Level * 150) is >= LeastVIPPoints and var points ? points : 0;

    /// <summary>The cartel that the world has put them in. Ask the profile for the one they are in now.</summary>
    public InventedCartel? Cartel { get; internal set; }

    public MetaCartelRank Rank { get; internal set; } = MetaCartelRank.Unknown;

    /// <summary>What all captains of their strength have.</summary>
    internal Opponent Base { get; }

    /// <summary>The model that their island is a variation of.</summary>
    internal OpponentIsland Island => Base.Islands[Number % Base.Islands.Length];

    /// <summary>For the past and the future too, as the end of a season needs it.</summary>
    public int TrophiesOn(DateTime day)
    {
        var steady = SteadyTrophiesOn(day);
        var luck = Math.Sin(((day.Date - world.Founded).Days * Math.Tau / luckDays) + luckPhase);
        return (int)Math.Max(steady + (luck * (LuckTrophies + (LuckShare * steady))), 0);
    }

    /// <summary>Each has their own rhythm, from once an hour to once in three days.</summary>
    public DateTime LastActive(DateTime now)
    {
        var rhythm = TimeSpan.FromHours(1 + (71 * Math.Pow(1 - pace, 3))).Ticks;
        return now.AddTicks(-((now.Ticks + (long)(generosity * rhythm)) % rhythm));
    }

    /// <summary>Chance that is the same whenever this captain is asked about the same thing.</summary>
    public Rand.RandClass ChanceFor(string topic, long occasion = 0) => world.ChanceFor(topic, Number, occasion);

    double SteadyTrophiesOn(DateTime day)
    {
        var rules = world.Data.Population;
        var promise = rules.TopTrophies * Math.Pow((Number + 1.0) / rules.Captains, Steepness);
        var grown = 1 - Math.Exp(-Math.Max((day.Date - world.Founded).Days, 0) / GrowthDays);
        return promise * (StartShare + (MostGrowth * pace * grown));
    }
}
