namespace Dravon.Cards;

/// <summary>What the server says of itself before the login.</summary>
public sealed class MetaConnectData
{
    /// <summary>A downtime is planned, between the two times.</summary>
    public bool ScheduleDown;

    public ServerTime? DownDateTime, UpDateTime;
}
