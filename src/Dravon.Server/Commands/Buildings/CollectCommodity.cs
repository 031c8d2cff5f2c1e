namespace Dravon.Server;

/// <summary>Moves what producers have made into the stores; what finds no room stays where it is.</summary>
sealed class CollectCommodity : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        foreach (var card in profile.Context.Cards(request.UIDs))
        {
            if (card.Production(profile.Data.Definitions) is not var (commodity, _, _))
                continue;

            var made = card.ProductionValue(profile.Context);
            card.ValueStore = made - profile.Stow(commodity, (int)made, PlayerProfile.Source.Building);

            // One that is being upgraded goes on resting.
            if (!(card.LastCollectTime?.Time > profile.Now))
                card.LastCollectTime = new ServerTime(profile.Now);
        }
    }
}
