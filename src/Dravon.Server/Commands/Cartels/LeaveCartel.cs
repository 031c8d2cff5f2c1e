namespace Dravon.Server;

/// <summary>Takes the player out of their cartel. To be out already is no failure.</summary>
sealed class LeaveCartel : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (profile.Context.InCartel)
            CartelMembership.Leave(profile);
    }
}
