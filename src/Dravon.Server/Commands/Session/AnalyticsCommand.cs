namespace Dravon.Server;

/// <summary>Takes an analytics event and drops it: this server collects nothing about its player.</summary>
abstract class AnalyticsCommand : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
    }
}

sealed class LogCommand : AnalyticsCommand;

sealed class LogQ : AnalyticsCommand;

sealed class LogValue : AnalyticsCommand;
