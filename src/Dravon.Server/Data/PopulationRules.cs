namespace Dravon.Server;

/// <summary>The numbers and words from which the other captains and their cartels are invented.</summary>
public sealed class PopulationRules
{
    public const string FileName = "Population.JSON";

    public int Captains, Cartels, FewestMembers, MostMembers;

    /// <summary>What the best captain settles at, give or take their luck.</summary>
    public int TopTrophies;

    /// <summary>Each pair of words makes one name, so there must be at least as many pairs as bearers.</summary>
    public string[] FirstNames = [], LastNames = [], CartelAdjectives = [], CartelNouns = [];

    /// <summary>Keys of texts: each client shows them in its own language.</summary>
    public string[] Mottos = [];
}
