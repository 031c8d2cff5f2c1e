using static Dravon.Cards.MetaMessageType;

namespace Dravon.Server;

/// <summary>Hands over what messages hold, and drops them. One that is gone already is no failure.</summary>
sealed class ActionPost : Command
{
    /// <summary>The client's idea of the server's time may run a little ahead.</summary>
    static readonly TimeSpan ClockTolerance = TimeSpan.FromSeconds(5);

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        foreach (var (message, rewards) in Inbox.Of(profile).Take(request.UIDs))
        {
            if (message.ClaimDate?.Time > profile.Now + ClockTolerance)
                reply.Refuse("not yet");
            else
                reply.Reveal(profile, rewards);

            if (message is { MsgType: MsgTypeCartelInvite or MsgTypeCartelJoinAccept, Strs: [_, var cartel, ..] })
                CartelMembership.Join(profile, cartel.Text, invited: true, reply);
            if (reply.IsRefused)
                return;
        }
    }
}
