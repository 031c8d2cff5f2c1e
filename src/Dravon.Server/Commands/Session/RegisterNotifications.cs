namespace Dravon.Server;

/// <summary>Notes which kinds of notification the player wants.</summary>
sealed class RegisterNotifications : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Ints is [var flags])
            profile.Record.PushNotifs = flags;
        else
            reply.Fail();
    }
}
