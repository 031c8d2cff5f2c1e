namespace Dravon.Server;

/// <summary>Begins a new building on a cell; also how the first hired builder and the first mines are got.</summary>
sealed class StartBuilding : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request is not { Strs: [var baseID], Ints: [var column, var row, var angle] })
        {
            reply.Fail();
            return;
        }

        var refusal = profile.Data.Definitions.CardDefinition($"{baseID}_0") switch
        {
            BuildingCardDefinition building => Build(building, new GridLocation(row, column), angle, profile),
            AttributeCardDefinition first
                when baseID is AttributeCardDefinition.Builders or AttributeCardDefinition.Mines =>
                Acquire(first, profile),
            _ => Refusals.WrongCard,
        };
        if (refusal != null)
            reply.Refuse(refusal);
    }

    public static string? Build(BuildingCardDefinition building, GridLocation cell, int angle, PlayerProfile profile)
    {
        // What is lacking may yet be paid in gems, but it hides the reasons that are tested after it.
        var player = profile.Context;
        var why = building.CanBuild(player);
        if (why is not (ResourceErrorType.None or ResourceErrorType.InsufficientFunds))
            return why.ToString();
        if (!building.CanDisplayInBuildPanel() || building.HasMissingDependencies(player))
            return Refusals.Locked;
        if (player.BuildersAvailable() < 1)
            return Refusals.NoBuilder;

        var card = new MetaCard { FID = building.FriendlyID };
        card.ValidateAttributesCard([], player.Definitions);
        Layouts.Place(card, Layouts.Live, [cell.Column, cell.Row, angle, 0]);
        if (HomeLand.Of(player)?.Fits(card, profile.Cards) != true)
            return Refusals.NoRoom;
        if (!profile.Pay(building.GetBuildCost(player)))
            return Refusals.CannotPay;

        if (building.NextLevelDefinition()?.AvailableBoosts != null
            && building.BuildingSubType != BuildingCardDefinition.BuildingSubTypeTroopBooster)
            card.Buffs = [0];

        // A gun comes with its ammunition, which the headquarters can then load too.
        profile.Grant(card.AssignedFIDs);
        profile.StartUpgrade(profile.Add(card), building.GetBuffedLevelUpTime(player));
        return null;
    }

    static string? Acquire(AttributeCardDefinition first, PlayerProfile profile)
    {
        if (AttributeCardDefinition.GetCard(FriendlyIDs.Base(first.FriendlyID), profile.Context) != null)
            return null;
        if (first.LevelUpID == null || !profile.Pay(first.LevelUpCost))
            return Refusals.CannotPay;

        profile.Add(first.LevelUpID);
        return null;
    }
}
