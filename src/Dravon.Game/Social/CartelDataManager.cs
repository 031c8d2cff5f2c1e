namespace Dravon;

/// <summary>Remembers the player's own cartel while the screens look at others.</summary>
public sealed partial class CartelDataManager : MonoSingletonAuto<CartelDataManager>
{
    (string Name, MetaID InternalID, int Icon) playerCartel = NoCartel;

    static (string, MetaID, int) NoCartel => ("", MetaID.None, -1);

    public void CacheCartelDataAsPlayers() => playerCartel = ProfileManager.Instance.CartelData is { } cartel
        && CartelHelpers.GetIsPlayerCartelValid()
        ? (cartel.Name?.ToString() ?? "", cartel.InternalID ?? MetaID.None, cartel.Icon)
        : NoCartel;

    public (string Name, MetaID InternalID, int Icon) GetCachedPlayerCartelData() =>
        CartelHelpers.GetIsPlayerCartelValid() ? playerCartel : playerCartel = NoCartel;

    // Later: fetches the members of the player's cartel, unless they are known and fresh.
    public void CachePlayerCartelMembers(ServerResponseDel del) => del(false);

    // Later: what was fetched last, for as long as the player stays in that cartel.
    public List<MetaCartelMember>? GetCachedPlayerCartelMembers() => null;
}
