using static Dravon.Server.CartelMembership;

namespace Dravon.Server;

/// <summary>Answers a captain's request to join. One that is gone already is no failure.</summary>
sealed class CartelActionRequest : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request is not { UIDs: [var lineID], Ints: [var accept] } || !PlayerAnswersRequests(profile))
        {
            reply.Refuse(NotPermitted);
            return;
        }

        var chat = CartelChat.Of(profile);
        if (chat.Find(lineID) is not { MsgType: MetaChatType.CartelJoinRequest } line)
            return;

        if (accept != 0 && !HasRoom(profile, profile.Cartel()))
        {
            reply.Refuse(CartelRules.IsFull);
            return;
        }

        chat.Remove(lineID);
        if (accept != 0 && profile.World.Find(line.ProfileID) is { } applicant)
            Admit(profile, applicant, profile.Now);
        SendOwnCartel(profile, reply);
    }
}
