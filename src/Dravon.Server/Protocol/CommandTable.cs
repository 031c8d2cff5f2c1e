namespace Dravon.Server;

/// <summary>Finds the class that serves a command.</summary>
static class CommandTable
{
    /// <summary>Every reply brings the time and what has happened meanwhile, and these ask for no more.</summary>
    static readonly HashSet<string> Heartbeats = ["Time", "PvPHeartBeat", "RBaseHeartBeat"];

    /// <summary>Commands of the protocol that no screen sends. They fail, so a first caller will notice.</summary>
    static readonly HashSet<string> Unserved =
    [
        "RegisterFB", "GetCards", "RedeemInvite",

        "UseBarracks", "CoolBarracks", "MoveItems", "MoveLand", "MoveLandNItems",

        "AllMissionDataQ", "RBaseMoveLand", "RBaseMoveItems",

        "CartelMotdPut", "CartelChatGetItems",
        "ChatFindChatRoom2", "PrivateChatPutMessage",
        "PrivateChatGetMessagesQ", "PrivateChatGetAllFriendsQ", "PrivateChatGetFriendsQ", "PrivateChatInviteFriend",

        "PullGacha", "ConsumeOffer", "FreeCooldown",

        "DebugTestFunction", "DebugTestFunction2", "DebugRemoveAllCards", "DebugPutAllPLB", "DebugReportPvPState",
        "DebugPvPGetEnemy", "DebugGetProfileCloneList", "DebugStoreProfileCloneData", "DebugApplyProfileCloneData",
        "DebugDeleteProfileCloneData", "DebugAddBarge", "DebugRBaseUpgrade", "DebugZapLayouts", "DebugSpamChatRoom",
    ];

    static readonly Dictionary<string, NamedCommand> Commands = new(
        from type in typeof(CommandTable).Assembly.GetTypes()
        where type.IsSubclassOf(typeof(NamedCommand)) && !type.IsAbstract && !type.IsNested
        select KeyValuePair.Create(NameOf(type), (NamedCommand)Activator.CreateInstance(type)!));

    static readonly Command WithoutEffect = new NoEffect(), Failing = new NotServed();

    public static NamedCommand? Find(string name, bool debugCommands)
    {
        if (!debugCommands && name.StartsWith("Debug", StringComparison.Ordinal))
            return null;
        if (Commands.TryGetValue(name, out var command))
            return command;

        return Heartbeats.Contains(name) ? WithoutEffect : Unserved.Contains(name) ? Failing : null;
    }

    /// <summary>
    /// A class whose name would hide another type, such as that of "Profile" or "Log", ends in "Command".
    /// </summary>
    static string NameOf(Type type) =>
        type.Name.EndsWith(nameof(Command), StringComparison.Ordinal)
            ? type.Name[..^nameof(Command).Length]
            : type.Name;

    sealed class NoEffect : Command
    {
        public override void Run(Request request, PlayerProfile profile, Reply reply)
        {
        }
    }

    sealed class NotServed : Command
    {
        public override void Run(Request request, PlayerProfile profile, Reply reply)
        {
            Log.Info($"Server: {request.Name} is not served here");
            reply.Fail();
        }
    }
}
