namespace Dravon.Server;

/// <summary>Ways of drawing by chance.</summary>
static class Draws
{
    /// <returns>An index, each as likely as its weight.</returns>
    public static int Weighted(this Rand.RandClass chance, int[] weights)
    {
        var ticket = chance.RandomInt(weights.Sum());
        return Math.Max(Array.FindIndex(weights, weight => (ticket -= weight) < 0), 0);
    }

    /// <returns>A number below the count that is not the present one; null if there is none.</returns>
    public static int? OtherThan(this Rand.RandClass chance, int present, int count)
    {
        var others = Enumerable.Range(0, count).Where(number => number != present).ToList();
        return others.Count == 0 ? null : others[chance.RandomInt(others.Count)];
    }
}
