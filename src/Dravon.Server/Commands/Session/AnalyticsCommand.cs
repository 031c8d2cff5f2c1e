namespace Dravon.Server;

/// <summary>Takes an analytics event. With the tunables as shipped, no client sends any.</summary>
abstract class AnalyticsCommand : Command
{
    const int StartsMission = 2, CompletesMission = 3;

    /// <summary>The events of a mission travel inside its own commands.</summary>
    public static void LogCarriedEvent(Request request, PlayerProfile profile)
    {
        var (kind, position) = request.Name switch
        {
            "StartMission" => (StartsMission, 1),
            "PvPAttackStart" => (StartsMission, 0),
            "EndMission3" or "PvPAttackEnd3" or "RBaseAttackEnd" => (CompletesMission, 1),
            _ => (0, -1),
        };
        if (request.Strs.ElementAtOrDefault(position) is { Length: > 0 } values)
            Write(request, profile, kind, values);
    }

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Ints is [var kind, ..])
            Write(request, profile, kind, request.Strs.FirstOrDefault(""));
    }

    // One event is one line, whatever a client puts into it.
    static void Write(Request request, PlayerProfile profile, int kind, string values) => Log.Info(
        $"Server: analytics of {profile.PublicID} at {request.Now:O}: {kind} " +
        string.Concat(values.Where(letter => !char.IsControl(letter))));
}

sealed class LogCommand : AnalyticsCommand;

sealed class LogQ : AnalyticsCommand;

sealed class LogValue : AnalyticsCommand;
