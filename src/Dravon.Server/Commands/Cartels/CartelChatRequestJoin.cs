namespace Dravon.Server;

/// <summary>Asks a cartel to be let in. Its answer comes as a letter, a few minutes later.</summary>
sealed class CartelChatRequestJoin : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var id = request.UIDs.FirstOrDefault();
        if (CartelMembership.ObjectionToJoining(profile, profile.FindCartel(id), invited: false) is { } refusal)
        {
            reply.Refuse(refusal);
            return;
        }

        profile.Record.ReqCartelMsg = id;
        if (!profile.Ledger.Agenda.Exists(appointment => appointment.Subject == id))
            profile.Ledger.Schedule(CartelLife.Soon(profile), CartelLedger.Errand.AnswerPlayer, id);
    }
}
