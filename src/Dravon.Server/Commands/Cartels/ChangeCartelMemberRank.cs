using static Dravon.Server.CartelMembership;

namespace Dravon.Server;

/// <summary>Promotes, demotes or throws out a member of the player's cartel.</summary>
sealed class ChangeCartelMemberRank : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var rank = (MetaCartelRank)request.Ints.FirstOrDefault((int)MetaCartelRank.Unknown);
        if (profile.World.Find(request.UIDs.FirstOrDefault()) is not { } member || !IsShipmate(profile, member)
            || !profile.Data.Tunables.MayChangeRank(profile.Ledger.OwnRank, profile.SeatOf(member).Rank, rank))
        {
            reply.Refuse(NotPermitted);
            return;
        }

        var (seat, player) = (profile.SeatOf(member), $"{profile.Record.Name}");
        if (rank == MetaCartelRank.Banished)
        {
            Dismiss(profile, member, profile.Now, ChatKeys.KickedByPlayer, player);
        }
        else
        {
            profile.Ledger.Seats[member.ID] = seat with { Rank = rank };
            Announce(profile, member, profile.Now, rank < seat.Rank ? CartelChat.Promoted : CartelChat.Demoted, player);
        }

        SendOwnCartel(profile, reply);
    }
}
