namespace Dravon.Server;

/// <summary>Gives the player the name that they typed.</summary>
sealed class ProfileRename : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.PlayerText(0)?.Trim() is not { IsInvisible: false } name
            || !name.FitsField(profile.Data.Tunables.PlayerMaxNameLength))
        {
            reply.Refuse("no such name");
            return;
        }

        profile.Record.Name = new MetaUTF8String(name);
        Inbox.Of(profile).Welcome(profile);
    }
}
