namespace Dravon;

public sealed partial class IslandManager
{
    public const int ShuffledAtBoot = 1, ShuffledForNewFormat = 2;

    public static MetaCard? GetProfilePathCard(bool showError) =>
        Reported(ProfileManager.Instance.FindCard(PierPaths.CardID), showError);

    public static MetaCard? GetIslandPathCard(IslandCards? islandCards, bool showError) =>
        Reported(islandCards?.GetPierPathCard(), showError);

    /// <summary>Stores the route in the model. Nothing is sent.</summary>
    public static void SetPierPath(IslandCards? islandCards, int pier, List<GridLocation> path) =>
        StorePath(islandCards, GetPierPathLayout(islandCards), pier, path);

    public static void SetPierPathRBase(IslandCards? islandCards, int pier, List<GridLocation> path) =>
        StorePath(islandCards, 0, pier, path);

    public static void CommitPathsToProfile(IslandCards? islandCards, ServerResponseDel del) =>
        CommitPaths(islandCards, ProfileManager.Instance.RequestMovePaths, del);

    public static void RBaseCommitPathsToProfile(IslandCards? islandCards, ServerResponseDel del)
    {
        if (RBaseManager.Instance.EnteredRBase)
        {
            CommitPaths(islandCards, ProfileManager.Instance.RequestRBaseMovePaths, del);
            return;
        }

        Log.Error("Commit RBase paths - not entered RBase!");
        del(true);
    }

    public static void SendForcePathShuffleAnalyticsEvent(
        int shuffleType, MetaCard? pathCard, bool wasForceRestart, int bootCount)
    {
        var tunables = MetaConstsManager.MetaConsts;
        if (!tunables.RouteForcedShuffleAnalyticsEvent)
            return;

        var profile = ProfileManager.Instance;
        int[] facts =
        [
            shuffleType, Bit(tunables.RouteDataNewFormat), tunables.RouteGenerationVersion,
            Bit(pathCard != null), Bit(pathCard?.X != null), Bit(pathCard?.Y != null),
            pathCard?.X?.Length ?? 0, pathCard?.Y?.Length ?? 0,
            (int)profile.CurrentLogInStatus, profile.BuildingCards.Length, profile.Cards(CardTypes.Misc).Length,
            Bit(wasForceRestart), bootCount,
        ];
        AnalyticsDataManager.Instance.Generic("ForcedShuffle", string.Join(',', facts));

        static int Bit(bool value) => value ? 1 : 0;
    }

    /// <summary>At boot: routes that are missing or cannot be read become straight lines to the headquarters.</summary>
    public void ValidateIslandCards(bool wasForceRestart, int bootCount, ServerResponseDel del)
    {
        var card = GetProfilePathCard(showError: false);
        var paths = new PierPaths(ProfileManager.Instance.Rules);
        if (card is { X: not null, Y: not null }
            && (!MetaConstsManager.MetaConsts.RouteDataResetOnFormatError || paths.DecodeFromCard(card)))
        {
            del(false);
            return;
        }

        SendForcePathShuffleAnalyticsEvent(ShuffledAtBoot, card, wasForceRestart, bootCount);
        var home = new IslandCards(assetLOD: 1);
        if (home.IslandDefinition is not { } island)
        {
            del(false);
            return;
        }

        var goal = home.BuildingCards(BuildingCardDefinition.BuildingSubTypeHomeBase).FirstOrDefault()?.Location
            ?? island.Center;
        paths.Initialise();
        foreach (var (index, pier) in island.PierLocations().Index())
            paths.SetGridLocations(
                0, index, Hex.Line(pier.ToHex(), goal.ToHex()).ConvertAll(hex => hex.ToGridLocation()));
        ProfileManager.Instance.RequestMovePaths(paths.EncodeToIntArray(), del);
    }

    static MetaCard? Reported(MetaCard? pathCard, bool showError)
    {
        if (pathCard == null && showError)
            Log.Error("NO ISLAND PATH CARD FOUND!");
        return pathCard;
    }

    static void StorePath(IslandCards? islandCards, int layout, int pier, List<GridLocation> path)
    {
        if (GetIslandPathCard(islandCards, showError: true)?.SetPierPath(layout, pier, path) == false)
            Log.Error("Failed to set path on path card!");
    }

    static void CommitPaths(IslandCards? islandCards, Action<int[], ServerResponseDel> send, ServerResponseDel del)
    {
        if (GetIslandPathCard(islandCards, showError: true) is { } card)
            send(card.GetPierPaths().EncodeToIntArray(), del);
        else
            del(false);
    }
}
