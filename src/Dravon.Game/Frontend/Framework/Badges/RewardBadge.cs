namespace Dravon;

/// <summary>A badge that shows while some reward can be collected.</summary>
/// <param name="canCollect">Asked once a second at most, after the cards have changed. Null: as before.</param>
sealed class RewardBadge(Func<bool?> canCollect)
{
    readonly BadgeCheck check = new(updateFrequency: 1);
    bool haveRewardsToCollect;

    public bool IsShown()
    {
        if (check.ProfileChanged())
            haveRewardsToCollect = false;
        if (check.IsDue() && check.CardsChanged())
            haveRewardsToCollect = canCollect() ?? haveRewardsToCollect;
        return haveRewardsToCollect;
    }

    public void Sync() => check.MakeDue();

    public void Enable(bool enable)
    {
        if (enable == check.EnableCheck)
            return;

        Reset(); // or a reward that waited all along would not be seen until the cards change
        check.EnableCheck = enable;
    }

    public void Reset()
    {
        check.Reset();
        haveRewardsToCollect = false;
    }
}
