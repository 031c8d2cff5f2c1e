/*
 * Sends the profile's social commands: posts, cartels, chats and leaderboards. Arguments are
 * packed into one CardMessageMulti and passed to Send with the command's name, the caller's
 * callback and, where the reply is read here, a handler. The callback carries only an error flag,
 * so results are found in what the handlers fill: shared properties such as CartelMember,
 * ChatRoomID and LBPersonal, or the three chat objects. Post commands go through SendForPosts,
 * which brings the local messages in line as well. A few commands send nothing and throw.
 */
using System.Text.Json;

namespace Dravon;

public sealed partial class ProfileManager
{
    public void RequestPostBox(ServerResponseDel? del = null) => Send("PostBox", del);

    public void RequestGlobalPost(ServerResponseDel? del = null) => Send("GlobalPostBoxQ", del);

    /// <summary>
    /// The number is the first integer of the reply, which must therefore hold at least one.
    /// NumPostBox keeps its former value until the reply is read.
    /// </summary>
    public void RequestPostBoxNum(ServerResponseDel? del = null) =>
        Send("PostBoxNumQ", del, line => NumPostBox = line.Lists().Ints[0]);

    /// <summary>Takes what these messages offer.</summary>
    public void RequestActionPost(IEnumerable<MetaID> internalIDs, ServerResponseDel? del = null) =>
        SendForPosts("ActionPost", [.. internalIDs], RemoveMessage, del);

    /// <summary>
    /// Dismissed posts leave the local messages by the same route as taken ones; only the command
    /// differs.
    /// </summary>
    public void RequestDismissPost(IEnumerable<MetaID> internalIDs, ServerResponseDel? del = null) =>
        SendForPosts("DismissPost", [.. internalIDs], RemoveMessage, del);

    /// <summary>
    /// Read posts stay in the local messages and only get an opening time, through MarkOpened.
    /// </summary>
    public void RequestReadPost(IEnumerable<MetaID> internalIDs, ServerResponseDel? del = null) =>
        SendForPosts("ReadPost", [.. internalIDs], MarkOpened, del);

    /// <summary>
    /// Order carries the meaning, as nothing in the message is labelled: name before motto among
    /// the texts, then icon, access and trophies among the integers. The access travels as its enum
    /// number, so renumbering Accessibility would change what is sent.
    /// </summary>
    public void RequestCreateCartel2(
        string name, string motto, int icon, MetaCartel.Accessibility access, int minTrophies,
        ServerResponseDel? del = null) =>
        Send("CreateCartel2", new CardMessageMulti(WireTexts([name, motto]), [icon, (int)access, minTrophies]), del);

    /// <summary>
    /// Takes no name, so a cartel's name cannot be changed through here. The integers keep the
    /// order used at creation.
    /// </summary>
    public void RequestChangeCartelDetails2(
        string motto, int icon, MetaCartel.Accessibility access, int minTrophies, ServerResponseDel? del = null) =>
        Send(
            "ChangeCartelDetails2",
            new CardMessageMulti(MetaUTF8String.Encode(motto), [icon, (int)access, minTrophies]),
            del);

    public void RequestFindRandomCartels(int numToReturn, ServerResponseDel? del = null) =>
        Send("RandomCartels", new CardMessageMulti(numToReturn), del);

    /// <summary>
    /// The search text is encoded with MetaUTF8String, as the names sent by RequestCreateCartel2
    /// are, so both reach the server in the same form.
    /// </summary>
    public void RequestSearchCartel(string name, int numToReturn, ServerResponseDel? del = null) =>
        Send("CartelSearch2", new CardMessageMulti(MetaUTF8String.Encode(name), numToReturn), del);

    public void RequestLeaveCartel(ServerResponseDel? del = null) => Send("LeaveCartel", del);

    public void RequestJoinCartel(MetaID internalID, ServerResponseDel? del = null) =>
        Send("JoinCartel", new CardMessageMulti(internalID), del);

    /// <summary>Asks the elders of a closed cartel to be let in.</summary>
    public void RequestRequestJoinCartel(MetaID internalID, string requestMessage, ServerResponseDel? del = null) =>
        Send("CartelChatRequestJoin", new CardMessageMulti(internalID, MetaUTF8String.Encode(requestMessage)), del);

    public void RequestCartelData(MetaID internalID, ServerResponseDel? del = null) =>
        Send("CartelDataQ", new CardMessageMulti(internalID), del);

    public void RequestCartelMembers(MetaID internalID, ServerResponseDel? del = null) =>
        Send("CartelMembers", new CardMessageMulti(internalID), del);

    public void RequestCartelMember(ServerResponseDel? del = null) => Send("CartelMemberQ", del, TakeCartelMember);

    /// <summary>
    /// Shares its handler with RequestCartelMember, so either reply replaces the whole
    /// CartelMember.
    /// </summary>
    public void RequestCartelMemberUpdate(ServerResponseDel? del = null) =>
        Send("CartelMemberUpdate", del, TakeCartelMember);

    /// <summary>
    /// The rank is sent as its enum number, which makes the numbering of MetaCartelRank part of the
    /// protocol.
    /// </summary>
    public void RequestChangeCartelMemberRank(MetaID internalID, MetaCartelRank rank, ServerResponseDel? del = null) =>
        Send("ChangeCartelMemberRank", new CardMessageMulti(internalID, (int)rank), del);

    public void RequestCartelInviteMember(MetaID profileID, string inviteMessage, ServerResponseDel? del = null) =>
        Send("CartelInviteMember", new CardMessageMulti(profileID, MetaUTF8String.Encode(inviteMessage)), del);

    public void RequestActionJoinCartelRequest(MetaID internalID, bool accept, ServerResponseDel? del = null) =>
        Send("CartelActionRequest", new CardMessageMulti(internalID, Flag(accept)), del);

    /// <summary>
    /// Throws on every call, before anything is sent, so the callback is not run. The attribute
    /// only warns at compile time.
    /// </summary>
    [Obsolete("The server no longer knows this command.")]
    public void DEPRECATED_RequestFillCardRequest(MetaID internalID, int requestIndex, ServerResponseDel? del = null) =>
        throw new MissingMethodException();

    public void RequestCartelRequestTroops(string customMessage, ServerResponseDel? del = null) =>
        Send("CartelRequestTroops", new CardMessageMulti(MetaUTF8String.Encode(customMessage)), del);

    /// <param name="internalID">The chat line that asks for the troops.</param>
    public void RequestCartelDonateTroops(MetaID internalID, string[] troopFIDs, ServerResponseDel? del = null) =>
        Send("CartelDonateTroops", new CardMessageMulti(internalID, troopFIDs), del);

    public void RequestCartelMotdPut(string msg, ServerResponseDel? del = null) =>
        Send("CartelMotdPut", new CardMessageMulti(MetaUTF8String.Encode(msg)), del);

    public void RequestCartelChatPutNew(IEnumerable<string> strs, ServerResponseDel? del = null) =>
        Send("CartelChatPut2", new CardMessageMulti(WireTexts(strs)), del);

    /// <summary>
    /// Sends the hash of the chat as it stands at the call, along with the number of messages
    /// wanted. The reply goes to DeltaChatMessages, which works on the same CartelChat that
    /// supplied the hash.
    /// </summary>
    public void RequestCartelChatGetAll(int numMessages, ServerResponseDel? del = null) =>
        Send(
            "CartelChatGetAllQ",
            new CardMessageMulti(CartelChat.ChatHash, numMessages),
            del,
            line => CartelChat.DeltaChatMessages(line.Record<MetaChatMessageAll>()));

    /// <summary>
    /// No handler is given, so unlike RequestCartelChatGetAll this does not pass the reply to
    /// CartelChat.
    /// </summary>
    public void RequestCartelUpdateChat(IEnumerable<MetaID> messageInternalIDs, ServerResponseDel? del = null) =>
        Send("CartelChatGetItems", new CardMessageMulti(messageInternalIDs), del);

    public void RequestFindChatRoom(ServerResponseDel? del = null) => Send("ChatFindChatRoom", del, TakeChatRoom);

    /// <summary>
    /// Adds the game's and the system's language, in that order, but ends like RequestFindChatRoom:
    /// ChatRoomID is overwritten.
    /// </summary>
    public void RequestFindChatRoom2(string gameLang, string sysLang, ServerResponseDel? del = null) =>
        Send("ChatFindChatRoom2", new CardMessageMulti([gameLang, sysLang]), del, TakeChatRoom);

    public void RequestGlobalChatPutNew(MetaID chatRoom, IEnumerable<string> strs, ServerResponseDel? del = null) =>
        Send("ChatPut2", new CardMessageMulti(chatRoom, WireTexts(strs)), del);

    /// <summary>
    /// Text, integer and ID go in three separate lists, because this request needs all three kinds:
    /// the hash, the number of messages and the room.
    /// </summary>
    public void RequestChatGetAll(MetaID chatRoom, int numMessages, ServerResponseDel? del = null) =>
        Send(
            "ChatGetAllQ",
            new CardMessageMulti([GlobalChat.ChatHash], [numMessages], [chatRoom]),
            del,
            line => GlobalChat.DeltaChatMessages(line.Record<MetaChatMessageAll>()));

    public void RequestPrivateChatPutMessage(
        MetaID chatRoom, IEnumerable<string> strs, ServerResponseDel? del = null) =>
        Send("PrivateChatPutMessage", new CardMessageMulti(chatRoom, WireTexts(strs)), del);

    /// <summary>
    /// Names no room, unlike RequestChatGetAll; the hash of PrivateChat and the number of messages
    /// are all that is sent.
    /// </summary>
    public void RequestPrivateChatGetMessages(int numMessages, ServerResponseDel? del = null) =>
        Send(
            "PrivateChatGetMessagesQ",
            new CardMessageMulti(PrivateChat.ChatHash, numMessages),
            del,
            line => PrivateChat.DeltaChatMessages(line.Record<MetaChatMessageAll>()));

    public void RequestPrivateChatGetAllFriends(ServerResponseDel? del = null) =>
        Send("PrivateChatGetAllFriendsQ", del, TakeFriends);

    /// <summary>
    /// Uses the same handler as the request for all friends, so a partial answer also goes through
    /// AddFriends.
    /// </summary>
    public void RequestPrivateChatGetFriends(IEnumerable<MetaID> uids, ServerResponseDel? del = null) =>
        Send("PrivateChatGetFriendsQ", new CardMessageMulti(uids), del, TakeFriends);

    public void RequestPrivateChatInviteFriend(MetaID uid, ServerResponseDel? del = null) =>
        Send("PrivateChatInviteFriend", new CardMessageMulti(uid), del);

    /// <summary>
    /// The old board is dropped before sending, so LBPersonal is null until a reply has been read
    /// and a reader cannot take the previous board for the one asked for. RequestPersonalLeague
    /// writes the same property, which thus holds whichever reply was read last.
    /// </summary>
    public void RequestPersonalLB(string lbName, ServerResponseDel? del = null)
    {
        LBPersonal = null;
        Send("PLBQ", new CardMessageMulti(lbName), del, line => LBPersonal = line.Record<MetaPersonalLB>());
    }

    public void RequestCartelLB(string lbName, ServerResponseDel? del = null)
    {
        LBCartel = null;
        Send("CLBQ", new CardMessageMulti(lbName), del, line => LBCartel = line.Record<MetaCartelLB>());
    }

    public void RequestPersonalLeague(ServerResponseDel? del = null)
    {
        LBPersonal = null;
        Send("PersonalLeagueQ", del, line => LBPersonal = line.Record<MetaPersonalLB>());
    }

    /// <summary>
    /// The old HallOfFame is not cleared first, so it stays readable until the new one replaces it.
    /// </summary>
    public void RequestHallOfFame(ServerResponseDel? del = null) =>
        Send("HallOfFameQ", del, line => HallOfFame = line.Record<MetaHallOfFame>());

    [Obsolete("The server no longer knows this command.")]
    public void RequestCartelLeague(ServerResponseDel? del = null) =>
        throw new MissingMethodException();

    /// <summary>
    /// A call without a board name binds to this overload and throws; the overload that takes
    /// lbName is the one that sends a command.
    /// </summary>
    [Obsolete("The server no longer knows this command.")]
    public void RequestCartelLB(ServerResponseDel? del = null) =>
        throw new MissingMethodException();

    [Obsolete("The server no longer knows this command.")]
    public void RequestRankLB(ServerResponseDel? del = null) =>
        throw new MissingMethodException();

    /// <summary>
    /// Encodes each text by itself and keeps the order, so two texts in give two texts out. Callers
    /// such as RequestCreateCartel2 rely on that position.
    /// </summary>
    static string[] WireTexts(IEnumerable<string> texts) => [.. texts.Select(MetaUTF8String.Encode)];

    /// <summary>
    /// Callers pass an array made from their sequence, so the IDs that are sent are exactly those
    /// that whenDone later gets, even if the caller's collection has changed meanwhile. The local
    /// change is tied to success through OnSuccess, so a failed command leaves the messages as they
    /// were.
    /// </summary>
    static void SendForPosts(string command, MetaID[] posts, Action<MetaID> whenDone, ServerResponseDel? del) =>
        Send(command, new CardMessageMulti(posts), OnSuccess(() => Array.ForEach(posts, whenDone), del));

    /// <summary>
    /// A post that is no longer among the messages is skipped. The stamp uses server time, not the
    /// device's clock.
    /// </summary>
    void MarkOpened(MetaID post) => FindMessage(post)?.OpenedDate = new ServerTime(GetServerTime());

    void TakeCartelMember(JsonElement line) => CartelMember = line.Record<MetaCartelMember>();

    /// <summary>
    /// The room is the first text of the reply, which must therefore hold at least one.
    /// </summary>
    void TakeChatRoom(JsonElement line) => ChatRoomID = line.Lists().Strs[0];

    /// <summary>
    /// A reply whose data is the word null is passed to AddFriends as null and is not parsed as an
    /// array; otherwise the records go through Whole first.
    /// </summary>
    void TakeFriends(JsonElement line) =>
        PrivateChat.AddFriends(line.DataObject == "null" ? null : Whole(line.Record<MetaPrivateChatFriend[]>()));
}
