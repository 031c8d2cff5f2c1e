namespace Dravon.Server;

/// <summary>Writes an analytics event into the log. With the tunables as shipped, no client sends any.</summary>
abstract class AnalyticsCommand : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        // One event is one line, whatever a client puts into it.
        var values = string.Concat(request.Strs.FirstOrDefault("").Where(letter => !char.IsControl(letter)));
        if (request.Ints is [var kind, ..])
            Log.Info($"Server: analytics of {profile.PublicID} at {request.Now:O}: {kind} {values}");
    }
}

sealed class LogCommand : AnalyticsCommand;

sealed class LogQ : AnalyticsCommand;

sealed class LogValue : AnalyticsCommand;
