using System.Collections.Concurrent;

namespace Dravon.Server;

/// <summary>Finds the class that serves a command.</summary>
static class CommandTable
{
    /// <summary>Commands of the protocol that have no class here. They succeed without any effect.</summary>
    static readonly HashSet<string> Known =
    [
        "Time", "RegisterFB", "GetCards", "RedeemInvite",

        "UseBarracks", "CoolBarracks", "MoveItems", "MoveLand", "MoveLandNItems",

        "AllMissionDataQ", "PvPHeartBeat", "RBaseHeartBeat", "RBaseMoveLand", "RBaseMoveItems",

        "CartelMotdPut", "CartelChatGetItems",
        "ChatFindChatRoom2", "PrivateChatPutMessage",
        "PrivateChatGetMessagesQ", "PrivateChatGetAllFriendsQ", "PrivateChatGetFriendsQ", "PrivateChatInviteFriend",

        "PullGacha", "ConsumeOffer", "FreeCooldown",

        "DebugTestFunction", "DebugTestFunction2", "DebugRemoveAllCards", "DebugPutAllPLB", "DebugReportPvPState",
        "DebugPvPGetEnemy", "DebugGetProfileCloneList", "DebugStoreProfileCloneData", "DebugApplyProfileCloneData",
        "DebugDeleteProfileCloneData", "DebugAddBarge", "DebugRBaseUpgrade", "DebugZapLayouts", "DebugSpamChatRoom",
    ];

    static readonly ConcurrentDictionary<string, NamedCommand> Commands = new(
        from type in typeof(CommandTable).Assembly.GetTypes()
        where type.IsSubclassOf(typeof(NamedCommand)) && !type.IsAbstract && !type.IsNested
        select KeyValuePair.Create(NameOf(type), (NamedCommand)Activator.CreateInstance(type)!));

    static readonly Command WithoutEffect = new NoEffect();

    public static NamedCommand? Find(string name, bool debugCommands)
    {
        if (!debugCommands && name.StartsWith("Debug", StringComparison.Ordinal))
            return null;
        if (Commands.TryGetValue(name, out var command))
            return command;
        if (!Known.Contains(name))
            return null;

        Log.Info($"Server: {name} has no effect here");
        return Commands[name] = WithoutEffect;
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
}
