namespace Dravon;

/// <summary>What a badge remembers between two looks at the profile. It starts afresh for each profile.</summary>
/// <param name="updateFrequency">Seconds between two looks.</param>
sealed class BadgeCheck(double updateFrequency)
{
    MetaID? profile;

    /// <summary>By <see cref="Clock.Real"/>: a machine whose clock is set back by hours must not wait for them.</summary>
    double timeNextCheck;

    CardsWatch cards;

    public bool EnableCheck { get; set; } = true;

    /// <summary>True once when another player has logged in: what was read for the last one no longer counts.</summary>
    public bool ProfileChanged()
    {
        var current = ProfileManager.Instance.GetUID();
        if (profile == current)
            return false;

        (profile, timeNextCheck, cards) = (current, default, default);
        return true;
    }

    /// <summary>True once in each interval, so also never inside the look that it allows.</summary>
    public bool IsDue()
    {
        if (!EnableCheck || Clock.Real < timeNextCheck)
            return false;

        timeNextCheck = Clock.Real + updateFrequency;
        return true;
    }

    /// <summary>True once for each change of the player's cards.</summary>
    public bool CardsChanged() => cards.Changes();

    public void MakeDue() => timeNextCheck = default;

    public void Reset() => (profile, timeNextCheck, cards, EnableCheck) = (null, default, default, true);
}
