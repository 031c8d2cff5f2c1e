using static Dravon.Cards.MetaCartelPermitIndex;
using static Dravon.Server.CartelMembership;

namespace Dravon.Server;

/// <summary>Changes the player's cartel, if their rank allows each of the changes.</summary>
sealed class ChangeCartelDetails2 : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var id = profile.Record.CartelUID;
        if (profile.CharterOf(id) is not { } old)
        {
            reply.Refuse(NotInCartel);
        }
        else if (CartelForm.Read(old.Name, request.PlayerText(0), request.Ints, profile.Data.Tunables) is not { } next
            || (next.Icon != old.Icon && !PlayerMay(profile, ChangeCartelIcon))
            || (next.Motto != old.Motto && !PlayerMay(profile, ChangeCartelDescription))
            || ((next.Access, next.MinTrophies) != (old.Access, old.MinTrophies)
                && !PlayerMay(profile, ChangeCartelAccess)))
        {
            reply.Refuse(NotPermitted);
        }
        else
        {
            profile.Ledger.Charters[id!] = next;
            SendOwnCartel(profile, reply);
        }
    }
}
