namespace Dravon;

/// <summary>Tells whoever shows or keeps something made from the player's cards when it is out of date.</summary>
/// <remarks>A new one has seen no cards yet.</remarks>
public struct CardsWatch
{
    int? seen;

    /// <summary>True until <see cref="Note"/>, and again after each change.</summary>
    public readonly bool HaveChanged => seen != ProfileManager.CardsVersion;

    /// <summary>What is made now is made from the cards as they are.</summary>
    public void Note() => seen = ProfileManager.CardsVersion;

    /// <summary>Both at once: true at the first question, and at the first after each change.</summary>
    public bool Changes()
    {
        var changed = HaveChanged;
        Note();
        return changed;
    }
}
