namespace Dravon;

/// <summary>The leagues, and when each leaderboard was last fetched.</summary>
/// <remarks>
/// League 0 is none; 1 to 21 are seven major leagues of three minor ones each; 22 is the top, major league 8.
/// </remarks>
public sealed class LeaderboardUIManager : MonoSingletonAuto<LeaderboardUIManager>
{
    const int TopMajor = 8, TopLeague = 22;

    /// <summary>The badge of each major league.</summary>
    static readonly (Colour Tint, Colour Vertex)[] ColourLeagues =
    [
        (Colour.Black, Colour.Black),
        (Colour.FromBytes(146, 72, 45), Colour.FromBytes(56, 31, 22)),
        (Colour.FromBytes(131, 123, 132), Colour.FromBytes(42, 49, 69)),
        (Colour.FromBytes(163, 131, 82), Colour.FromBytes(64, 46, 15)),
        (Colour.FromBytes(5, 148, 176), Colour.FromBytes(0, 33, 54)),
        (Colour.FromBytes(94, 137, 173), Colour.FromBytes(43, 33, 77)),
        (Colour.FromBytes(63, 180, 144), Colour.FromBytes(0, 24, 22)),
        (Colour.FromBytes(171, 59, 54), Colour.FromBytes(73, 19, 11)),
        (Colour.FromBytes(106, 125, 180), Colour.FromBytes(68, 33, 84)),
    ];

    readonly Dictionary<(string Name, bool OfCartels), DateTime> lastServerFetchLeaderboard = [];
    LeagueInfo[] leagueInfoList = [];

    public int EnumerateData() => 1;

    public void LoadData() =>
        ServerDataManager.Instance.RequestRecords<ListLeagueInfo>("Leagues.JSON", file => leagueInfoList = file.Data);

    /// <summary>Whether the leaderboard that was fetched last is too old to show.</summary>
    public bool GetDoLeaderboardFetch(string lbName, bool isCartelLB) =>
        !lastServerFetchLeaderboard.TryGetValue((lbName, isCartelLB), out var fetched)
        || (Clock.UtcNow - fetched).Duration().TotalMinutes
            > MetaConstsManager.MetaConsts.LeaderboardsValidDuration_Leaderboard;

    public void RecordLeaderboardFetch(string lbName, bool isCartelLB) =>
        lastServerFetchLeaderboard[(lbName, isCartelLB)] = Clock.UtcNow;

    public int GetLeagueIndex(int major, int minor) => major switch
    {
        < 1 => 0,
        < TopMajor => major * 3 + minor - 2,
        _ => TopLeague,
    };

    public LeagueInfo? GetLeagueInfo(int leagueIndex) => leagueInfoList.ElementAtOrDefault(leagueIndex);

    public LeagueInfo? GetLeagueInfo(int major, int minor) => GetLeagueInfo(GetLeagueIndex(major, minor));

    /// <param name="template">With the gaps "&lt;MAJOR&gt;" and "&lt;MINOR&gt;".</param>
    public string GetLeagueName(int leagueIndex, string template)
    {
        MenuMode_Helpers.DecomposeLeagueIndex(leagueIndex, out var major, out var minor);
        return GetLeagueName(major, minor, template);
    }

    /// <param name="minor">Negative where there is none.</param>
    public string GetLeagueName(int major, int minor, string template) => template
        .Replace("<MAJOR>", TextManager.Msg($"LEADERBOARDS_LeagueName_{major}"))
        .Replace("<MINOR>", minor < 0 ? "" : TextManager.Msg($"LEADERBOARDS_SubLeagueName_{minor}"));

    public void GetLeagueColours(int leagueIndex, out Colour colourTint, out Colour colourVertex)
    {
        MenuMode_Helpers.DecomposeLeagueIndex(leagueIndex, out var major, out var minor);
        GetLeagueColours(major, minor, out colourTint, out colourVertex);
    }

    /// <param name="minor">All minor leagues share their major league's colours.</param>
    public void GetLeagueColours(int major, int minor, out Colour colourTint, out Colour colourVertex) =>
        (colourTint, colourVertex) = ColourLeagues[Math.Clamp(major, 0, TopMajor)];

    sealed class ListLeagueInfo : DataList<LeagueInfo>;
}
