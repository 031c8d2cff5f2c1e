using static Dravon.Cards.MetaMessageType;

namespace Dravon.Server;

/// <summary>Hands over what messages hold, and drops them. One that is gone already is no failure.</summary>
sealed class ActionPost : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        foreach (var (message, rewards) in Inbox.Of(profile).Take(request.UIDs))
        {
            profile.Grant(rewards);
            if (message is { MsgType: MsgTypeCartelInvite or MsgTypeCartelJoinAccept, Strs: [_, var cartel, ..] })
                CartelMembership.Join(profile, cartel.Text, invited: true, reply);
            if (reply.IsRefused)
                return;
        }
    }
}
