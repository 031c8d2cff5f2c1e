using static Dravon.Server.CartelMembership;

namespace Dravon.Server;

/// <summary>Invites a captain, who joins a few minutes later or lets it pass.</summary>
sealed class CartelInviteMember : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (profile.World.Find(request.UIDs.FirstOrDefault()) is not { } captain
            || !PlayerMay(profile, MetaCartelPermitIndex.Invite) || IsShipmate(profile, captain)
            || (profile.SeatOf(captain).CartelID == null && captain.Level < profile.Data.Tunables.CartelMinHeroLevel))
            reply.Refuse(NotPermitted);
        else if (!HasRoom(profile, profile.Cartel()))
            reply.Refuse(CartelRules.IsFull);
        else if (!profile.Ledger.Agenda.Exists(appointment => appointment.Subject == captain.ID))
            profile.Ledger.Schedule(CartelLife.Soon(profile), CartelLedger.Errand.AnswerInvitation, captain.ID);
    }
}
