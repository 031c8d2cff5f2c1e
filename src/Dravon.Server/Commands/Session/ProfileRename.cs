namespace Dravon.Server;

/// <summary>Gives the player the name that they typed.</summary>
sealed class ProfileRename : Command
{
    const int LongestName = 64;

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.PlayerText(0)?.Trim() is { Length: > 0 and <= LongestName } name && !name.Any(char.IsControl))
            profile.Record.Name = new MetaUTF8String(name);
        else
            reply.Refuse("no such name");
    }
}
