namespace Dravon;

/// <summary>Tells whoever shows the player's cards when they have changed since it last asked.</summary>
public struct CardsWatch
{
    int? seen;

    /// <summary>True at the first question, and at the first after each change.</summary>
    public bool Changes()
    {
        (var before, seen) = (seen, ProfileManager.CardsVersion);
        return seen != before;
    }
}
