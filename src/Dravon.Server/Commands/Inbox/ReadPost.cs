namespace Dravon.Server;

/// <summary>Notes that the player has opened messages.</summary>
sealed class ReadPost : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        foreach (var letter in Inbox.Of(profile).Named(request.UIDs))
            letter.Message.OpenedDate = new ServerTime(profile.Now);
    }
}
