namespace Dravon;

/// <summary>Remembers the player's own cartel while the screens look at others, and who is in which.</summary>
public sealed class CartelDataManager : MonoSingletonAuto<CartelDataManager>
{
    /// <summary>In minutes.</summary>
    const float CartelMemberListLifetime = 5;

    readonly Dictionary<MetaID, CartelMemberList> cartelMemberListCache = [];
    (string Name, MetaID InternalID, int Icon) playerCartel = NoCartel;

    static (string, MetaID, int) NoCartel => ("", MetaID.None, -1);

    static MetaID? PlayerCartelID => ProfileManager.Instance.GetProfile().CartelUID;

    public void CacheCartelDataAsPlayers() => playerCartel = ProfileManager.Instance.CartelData is { } cartel
        && CartelHelpers.GetIsPlayerCartelValid()
        ? (cartel.Name?.ToString() ?? "", cartel.InternalID ?? MetaID.None, cartel.Icon)
        : NoCartel;

    public (string Name, MetaID InternalID, int Icon) GetCachedPlayerCartelData() =>
        CartelHelpers.GetIsPlayerCartelValid() ? playerCartel : playerCartel = NoCartel;

    /// <summary>What was fetched last, however long ago.</summary>
    public List<MetaCartelMember>? GetCachedCartelMembers(MetaID? cartelID) =>
        cartelID is { Valid: true } ? cartelMemberListCache.GetValueOrDefault(cartelID)?.MemberList : null;

    public List<MetaCartelMember>? GetCachedPlayerCartelMembers() => GetCachedCartelMembers(PlayerCartelID);

    /// <summary>Fetches the members, unless they are known and fresh.</summary>
    public void CacheCartelMembers(MetaID? cartelID, ServerResponseDel? onComplete, float cacheLifetimeInMinutes)
    {
        if (cartelID is not { Valid: true } || (cartelMemberListCache.TryGetValue(cartelID, out var cached)
            && Clock.Real - cached.Timestamp <= cacheLifetimeInMinutes * 60))
        {
            onComplete?.Invoke(false);
            return;
        }

        cartelMemberListCache.Remove(cartelID);
        Run(CacheCartelInfo_Async(cartelID, onComplete));
    }

    public void CachePlayerCartelMembers(ServerResponseDel? onComplete) =>
        CachePlayerCartelMembers(CartelMemberListLifetime, onComplete);

    public void CachePlayerCartelMembers(float cacheLifetimeInMinutes, ServerResponseDel? onComplete) =>
        CacheCartelMembers(PlayerCartelID, onComplete, cacheLifetimeInMinutes);

    public void DropCachedMemberLists() => cartelMemberListCache.Clear();

    Steps CacheCartelInfo_Async(MetaID cartelID, ServerResponseDel? onComplete)
    {
        var reply = new ServerWait();
        ProfileManager.Instance.RequestCartelMembers(cartelID, reply.Done);
        yield return reply;

        // A copy: the profile has one place for the members of whichever cartel was asked for last.
        if (!reply.Failed)
            cartelMemberListCache[cartelID] = new(Clock.Real, [.. ProfileManager.Instance.CartelMembers ?? []]);
        onComplete?.Invoke(reply.Failed);
    }

    /// <param name="Timestamp">By <see cref="Clock.Real"/>, which nobody can set back.</param>
    sealed record CartelMemberList(double Timestamp, List<MetaCartelMember> MemberList);
}
