namespace Dravon.Server;

/// <summary>Chance for spins that the player pays for.</summary>
static class Draws
{
    /// <returns>A number below the count that is not the present one; null if there is none.</returns>
    public static int? OtherThan(this Rand.RandClass chance, int present, int count)
    {
        var others = Enumerable.Range(0, count).Where(number => number != present).ToList();
        return others.Count == 0 ? null : others[chance.RandomInt(others.Count)];
    }
}
