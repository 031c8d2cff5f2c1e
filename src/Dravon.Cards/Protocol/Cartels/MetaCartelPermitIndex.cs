namespace Dravon.Cards;

/// <summary>The places in a rank's list of rights.</summary>
public enum MetaCartelPermitIndex
{
    PromoteToLeader,
    PromoteToElder,
    DemoteToMember,
    KickElder,
    KickMember,
    Invite,
    ChangeCartelIcon,
    ChangeCartelDescription,
    ChangeCartelAccess,
    ChangeCartelMOTD,
}
