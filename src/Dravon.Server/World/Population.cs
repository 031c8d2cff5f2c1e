namespace Dravon.Server;

/// <summary>All the other captains in one player's world, and their cartels, as they are on one day.</summary>
/// <remarks>
/// Everything follows from the world's seed and the day, so none of it is stored, and a captain is the same on a board,
/// in a chat and under attack. What the player changes in it is kept by the feature that lets them.
/// </remarks>
public sealed class Population
{
    /// <summary>How far from the order of strength a cartel looks for its members, as a share of all captains.</summary>
    const float Mingling = 0.3f;

    readonly ulong seed;
    readonly Captain[] captains;
    readonly InventedCartel[] cartels;
    ILookup<int, Captain>? byStrength;

    internal Population(GameData data, ulong seed, DateTime founded, DateTime now)
    {
        (Data, this.seed, Founded, Today) = (data, seed, founded.Date, now.Date);
        var rules = data.Population;
        captains = new Captain[rules.Captains];
        for (var number = 0; number < captains.Length; number++)
            captains[number] = new Captain(this, number);

        cartels = [.. FoundCartels(rules)];
    }

    /// <summary>The day of the player's first login.</summary>
    public DateTime Founded { get; }

    public DateTime Today { get; }

    /// <summary>By their numbers, which run roughly from the weakest to the strongest.</summary>
    public IReadOnlyList<Captain> Captains => captains;

    /// <summary>By their numbers, which run roughly from the weakest to the strongest.</summary>
    public IReadOnlyList<InventedCartel> Cartels => cartels;

    internal GameData Data { get; }

    public Captain? Find(MetaID? id) => captains.ElementAtOrDefault(NumberIn(id, Captain.Prefix));

    public InventedCartel? FindCartel(MetaID? id) => cartels.ElementAtOrDefault(NumberIn(id, InventedCartel.Prefix));

    /// <summary>Any captain whose base has this strength; as near to it as there are.</summary>
    public Captain Draw(int strength, Rand.RandClass chance, Func<Captain, bool>? suits = null)
    {
        // Only who is drawn is asked. Asking everybody would take long: a month away brings a dozen raids.
        byStrength ??= captains.ToLookup(captain => captain.Strength);
        foreach (var equals in byStrength.OrderBy(equals => Math.Abs(equals.Key - strength)))
        {
            for (var left = equals.ToList(); left.Count > 0;)
            {
                var place = chance.RandomInt(left.Count);
                if (suits?.Invoke(left[place]) != false)
                    return left[place];

                left.RemoveAt(place);
            }
        }

        throw new InvalidOperationException("None of the captains suits.");
    }

    /// <summary>Chance that is the same whenever this world is asked about the same thing.</summary>
    /// <param name="topic">Any word that keeps one feature's luck apart from another's.</param>
    public Rand.RandClass ChanceFor(string topic, long first = 0, long second = 0)
    {
        var mixed = Mix(seed ^ (uint)GlobalStringCache.GetHashCode(topic));
        return new Rand.RandClass(Mix(Mix(mixed + (ulong)first) + (ulong)second));
    }

    /// <summary>The two words of a name that no other number gets.</summary>
    internal string NameOf(int number, string[] firstWords, string[] lastWords)
    {
        // A prime stride meets every pair once, and keeps neighbours from sharing a word.
        const long Stride = 1_000_003;
        var pairs = firstWords.Length * lastWords.Length;
        var pair = (int)((number * Stride + (long)(seed % (ulong)pairs)) % pairs);
        return $"{firstWords[pair % firstWords.Length]} {lastWords[pair / firstWords.Length]}";
    }

    /// <summary>Makes seeds that lie close together unlike each other.</summary>
    static ulong Mix(ulong value)
    {
        value = (value ^ (value >> 30)) * 0xBF58476D1CE4E5B9;
        value = (value ^ (value >> 27)) * 0x94D049BB133111EB;
        return value ^ (value >> 31);
    }

    static int NumberIn(MetaID? id, string prefix) =>
        id?.ID is { } text && text.HasPrefix(prefix) && int.TryParse(text.AsSpan(prefix.Length), out var number)
            && text == $"{prefix}{number}"
            ? number
            : -1;

    /// <summary>Each cartel takes its members from its own stretch of the captains; the rest sail alone.</summary>
    IEnumerable<InventedCartel> FoundCartels(PopulationRules rules)
    {
        var chance = ChanceFor("cartels");
        var order = (Captain[])captains.Clone();
        Array.Sort(
            Array.ConvertAll(order, captain => captain.Number + chance.RandomFloat(Mingling * order.Length)), order);

        var sizes = new int[rules.Cartels];
        for (var number = 0; number < sizes.Length; number++)
            sizes[number] = chance.RandomInt(rules.FewestMembers, rules.MostMembers + 1);

        var loners = Math.Max(order.Length - sizes.Sum(), 0) / Math.Max(sizes.Length, 1);
        var next = 0;
        for (var number = 0; number < sizes.Length && next + loners + sizes[number] <= order.Length; number++)
        {
            next += loners;
            yield return new InventedCartel(this, number, order[next..(next += sizes[number])]);
        }
    }
}
