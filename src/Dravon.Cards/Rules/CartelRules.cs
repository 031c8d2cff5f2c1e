using static Dravon.Cards.MetaCartelPermitIndex;
using static Dravon.Cards.MetaCartelRank;

namespace Dravon.Cards;

/// <summary>Who may do what in a cartel, and the refusals for which the game has words of its own.</summary>
public static class CartelRules
{
    public const string AlreadyInCartel = "Already in a cartel";
    public const string RequiresInvite = "Cartel requires invite";
    public const string IsFull = "Max members reached";

    extension(MetaConsts tunables)
    {
        /// <summary>A right that lies beyond the end of the rank's list is not granted.</summary>
        public bool Permits(MetaCartelRank rank, MetaCartelPermitIndex right) => (rank switch
        {
            Leader => tunables.CartelLeaderPermit,
            Elder => tunables.CartelElderPermit,
            Member => tunables.CartelMemberPermit,
            _ => [],
        }).ElementAtOrDefault((int)right);

        /// <summary>Nobody can touch a leader, not even another one.</summary>
        public bool MayChangeRank(MetaCartelRank own, MetaCartelRank from, MetaCartelRank to) => (from, to) switch
        {
            (Elder or Member, Leader) => tunables.Permits(own, PromoteToLeader),
            (Member, Elder) => tunables.Permits(own, PromoteToElder),
            (Elder, Member) => tunables.Permits(own, DemoteToMember),
            (Elder, Banished) => tunables.Permits(own, KickElder),
            (Member, Banished) => tunables.Permits(own, KickMember),
            _ => false,
        };

        /// <summary>The next multiple of the step above or below; beyond either limit it comes round.</summary>
        public int StepRequiredTrophies(int trophies, bool up)
        {
            var step = Math.Max(1, tunables.CartelCreateMinTrophyStep);
            var (least, most) = (tunables.CartelCreateMinPlayerTrophy, tunables.CartelCreateMaxPlayerTrophy);
            var over = trophies % step;
            var next = up ? trophies - over + step : trophies - (over == 0 ? step : over);
            return up ? next > most ? least : next : next < least ? most : next;
        }
    }
}
