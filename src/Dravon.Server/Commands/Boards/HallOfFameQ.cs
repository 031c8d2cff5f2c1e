namespace Dravon.Server;

/// <summary>Sends the winners of the seasons that the player has seen end.</summary>
sealed class HallOfFameQ : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        reply.Answer(profile.State<MetaHallOfFame>());
}
