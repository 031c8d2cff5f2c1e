namespace Dravon;

/// <summary>Collects the player's edits to the land for the server.</summary>
public sealed class LandscapingManager : MonoSingletonAuto<LandscapingManager>
{
    readonly List<LandscapingRequest> landscapingRequests = [];

    public IReadOnlyList<LandscapingRequest> LandscapingRequests => landscapingRequests;

    public bool AddRequest(LandscapingRequest request)
    {
        landscapingRequests.Add(request);
        return true;
    }

    public bool FlushRequests(List<int>? layouts, ServerResponseDel del)
    {
        del(landscapingRequests.Count > 0);
        return false;
    }
}
