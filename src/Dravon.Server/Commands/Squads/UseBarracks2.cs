namespace Dravon.Server;

/// <summary>Chooses the bank of a barrack that goes on raids.</summary>
sealed class UseBarracks2 : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request is { UIDs: [var id], Ints: [>= 0 and < BarrackCardDefinition.BanksPerBarrack and var bank] }
            && profile.Find(id) is { } barrack && barrack.TypeIn(profile.Data.Definitions) == CardTypes.Barrack)
            barrack.Value = bank;
    }
}
