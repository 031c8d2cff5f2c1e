namespace Dravon.Server;

public sealed partial class PlayerProfile
{
    /// <summary>A client whose clock is a little ahead has finished a timer already, and acts on that.</summary>
    static readonly TimeSpan ClockAllowance = TimeSpan.FromSeconds(1);

    /// <summary>Starts the card's level-up; one that takes no time is over at once.</summary>
    public void StartUpgrade(MetaCard card, TimeSpan duration)
    {
        // A producer rests meanwhile. It keeps what it has made, so that the new rate does not count for the past.
        if (card.Production(Data.Definitions) != null)
            (card.ValueStore, card.LastCollectTime) = (card.ProductionValue(Context), new ServerTime(Now));

        MoveUpgradeEnd(card, Now + duration);
    }

    /// <summary>Lets the card's level-up end at another moment; at once if that has come.</summary>
    public void MoveUpgradeEnd(MetaCard card, DateTime end)
    {
        card.LevelUpTime = new ServerTime(end > Now ? end : Now);
        if (card.LastCollectTime != null)
            card.LastCollectTime = card.LevelUpTime;
        if (end <= Now)
            Complete(card);
    }

    public void CompleteUpgrade(MetaCard card) => MoveUpgradeEnd(card, Now);

    /// <summary>Ends the card's upgrade if that was due by now. A place that was cleared and emptied goes.</summary>
    internal void SettleUpgrade(MetaCard card)
    {
        if (card.LevelUpTime != null && LevelUpRule.IsDue(card, Now + ClockAllowance))
            Complete(card);
        else if (card is { Rewards: null or [], FID: PlacementCardDefinition.Cleared })
            Remove(card);
    }

    /// <summary>
    /// The attributes that come with the levels of the player's buildings. Who reached one before it brought anything has
    /// them too, so that an old island is no worse off than a new one.
    /// </summary>
    internal void GrantWhatLevelsBring()
    {
        foreach (var building in Context.Cards(CardTypes.Building))
        {
            for (var level = Context.Building(building)?.PrevLevelDefinition(); level != null; level = level.PrevLevelDefinition())
            {
                foreach (var reward in level.LevelUpReward ?? [])
                {
                    if (Data.Definitions.CardDefinition<AttributeCardDefinition>(reward) is { } attribute)
                        GrantAttribute(attribute);
                }
            }
        }
    }

    /// <summary>These guards stand in the Town Hut, each as well trained as its giver or the own boot camp can.</summary>
    internal void House(IEnumerable<string> guards)
    {
        var learnt = Context.Cards(CardTypes.Attribute);
        (Troops.Troops, Troops.TroopCount) =
            MetaTroops.Count([.. guards.Select(guard => BuildingAmmo.AtOwnedLevel(guard, learnt, Data.Definitions))]);
    }

    void Complete(MetaCard card)
    {
        LevelUpRule.Complete(card, Data.Definitions);
        if (Troops.Troops is [_, ..] && card.TypeIn(Data.Definitions) == CardTypes.Attribute)
            House([.. Troops.Each()]);
    }
}
