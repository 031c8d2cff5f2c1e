namespace Dravon;

/// <summary>What screens ask about the player's cartel, and the requests that keep it fresh.</summary>
public static partial class CartelHelpers
{
    public static bool GetIsPlayerCartelValid() => ProfileManager.Instance.Rules.InCartel;

    /// <summary>Fetches the player's standing, then the cartel. Without a cartel it answers at once.</summary>
    public static Steps RequestCartelData_Async(ServerResponseDel? del)
    {
        var profile = ProfileManager.Instance;
        var (member, cartel) = (new ServerWait(), new ServerWait());
        if (GetIsPlayerCartelValid())
        {
            profile.RequestCartelMember(member.Done);
            yield return member;
        }

        if (!member.Failed && GetIsPlayerCartelValid())
        {
            profile.RequestCartelData(profile.Rules.Profile.CartelUID!, cartel.Done);
            yield return cartel;
        }

        del?.Invoke(member.Failed || cartel.Failed);
    }

    // Later: true for any cartel, once the player may see cartels.
    public static bool GetCanViewCartel(MetaID? cartelID) => false;

    // Later: true for a player without a cartel who is far enough, if the own rank may invite.
    public static bool GetCanInvitePlayerToCartelByCards(MetaID? cartelID, MetaCard[]? cards) => false;

    // Later: the same, judged by the player's experience.
    public static bool GetCanInvitePlayerToCartelByXP(MetaID? cartelID, long xp) => false;
}
