namespace Dravon.Server;

/// <summary>Bans somebody for some days: testers from the chats, administrators also from the game.</summary>
sealed class BanProfile2 : Command
{
    const int LongestDays = 7;

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request is not { Ints: [var kind, >= 1 and <= LongestDays and var days], UIDs: [var target] }
            || !MayBan(profile, (BanType)kind))
        {
            reply.Refuse("not permitted");
            return;
        }

        var until = profile.Now.AddDays(days);
        if (profile.World.Find(target) is { } captain)
        {
            profile.State<SmallTalk.Bans>().Until[$"{captain.ID}"] = until;
            GlobalChat.Of(profile).Lines.RemoveAll(line => line.ProfileID == captain.ID);
        }
        else if (target == profile.PublicID && (BanType)kind == BanType.Chat)
        {
            // Real players never meet, so the only real profile in reach is one's own.
            profile.Record.ChatBanUntil = new ServerTime(until);
        }
        else
        {
            reply.Refuse("no such player");
        }
    }

    static bool MayBan(PlayerProfile profile, BanType type)
    {
        var (staff, record) = (profile.Store.Staff, profile.Record);
        return type is BanType.Chat or BanType.Profile
            && (staff.IsAdministrator(record) || (type == BanType.Chat && staff.IsTester(record)));
    }
}
