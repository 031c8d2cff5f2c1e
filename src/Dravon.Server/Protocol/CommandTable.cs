using System.Collections.Concurrent;

namespace Dravon.Server;

/// <summary>Finds the class that serves a command.</summary>
static class CommandTable
{
    /// <summary>
    /// Commands that the protocol knows. One that has no class of its own succeeds without any effect.
    /// </summary>
    static readonly HashSet<string> Known =
    [
        "Time", "RegisterFB", "GetCards", "RedeemInvite", "ProfilePeek", "BanProfile2",

        "LevelUp", "FinishLevelUp", "LevelUpSpecific", "SellTree", "SellCards", "CollectRewards", "Prestige",
        "Transmute", "BuffSpin", "UseBarracks", "UseBarracks2", "PickSquad", "CoolBarracks", "GoldBarracks",
        "SetIslandData", "StartBuilding", "MoveItems", "MoveLand", "MoveLandNItems", "MoveLandNItems2",
        "CopyLandNItems", "CollectCommodity", "UncoverArch", "AssignConsumable2", "AssignIIDs", "SpinBuildBuff",
        "Overload", "MovePaths",

        "AllMissionDataQ", "MissionDataQ", "StartMission", "EndMission3", "CartelMDQ", "PvPHeartBeat",
        "PvPGetTroopData", "PvPFindEnemy", "PvPRevengeEnemy", "PvPAttackStart", "PvPAttackEnd3", "PvPBuyShield",
        "DailyStar", "RBaseAdd", "RBaseEnter", "RBaseHeartBeat", "RBaseMoveLand", "RBaseMoveItems",
        "RBaseMoveLandNItems", "RBaseMovePaths", "RBaseExit", "RBaseAttack", "RBaseAttackStart", "RBaseAttackEnd",
        "RBaseAttackExit", "RBaseSpin",

        "PostBox", "GlobalPostBoxQ", "PostBoxNumQ", "ActionPost", "DismissPost", "ReadPost", "CreateCartel2",
        "ChangeCartelDetails2", "RandomCartels", "CartelSearch2", "LeaveCartel", "JoinCartel", "CartelChatRequestJoin",
        "CartelDataQ", "CartelMembers", "CartelMemberQ", "CartelMemberUpdate", "ChangeCartelMemberRank",
        "CartelInviteMember", "CartelActionRequest", "CartelRequestTroops", "CartelDonateTroops", "CartelMotdPut",
        "CartelChatPut2", "CartelChatGetAllQ", "CartelChatGetItems", "ChatFindChatRoom", "ChatFindChatRoom2",
        "ChatPut2", "ChatGetAllQ", "PrivateChatPutMessage", "PrivateChatGetMessagesQ", "PrivateChatGetAllFriendsQ",
        "PrivateChatGetFriendsQ", "PrivateChatInviteFriend", "PLBQ", "CLBQ", "PersonalLeagueQ",

        "PurchaseItem", "PurchasePreValidate", "PurchaseReport", "PullGacha", "PullFreeGacha", "DailyReward",
        "ConstantReward", "RetentionReward", "QuestFinish", "ConsumeOffer", "FreeGem", "FreeSpeedup", "FreeCooldown",
        "FreeXP", "FreeAttackBoost", "FreePvPSpin",

        "DebugAddPost", "DebugAddReward", "DebugTestFunction", "DebugTestFunction2", "DebugRemoveCard",
        "DebugRemoveAllCards", "DebugResetGameCentre", "DebugResetAllMissions", "DebugEmptyTroops", "DebugSetTroops",
        "DebugPutAllPLB", "DebugReportPvPState", "DebugPvPGetEnemy", "DebugGetProfileCloneList",
        "DebugStoreProfileCloneData", "DebugApplyProfileCloneData", "DebugDeleteProfileCloneData", "DebugAddBarge",
        "DebugRBaseUpgrade", "DebugZapLayouts", "DebugSpamChatRoom",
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
