using static Dravon.Cards.MetaChatType;

namespace Dravon.Server;

/// <summary>The chat of the player's cartel.</summary>
public sealed class CartelChat : ChatRoom
{
    /// <summary>The keys of what happens to the author of the line.</summary>
    public const string Joined = "CARTELMESSAGE_JoinCartel", Created = "CARTELMESSAGE_CreateCartel";

    /// <summary>The keys of what happens to the author, whose rank the line shows. All take who did it.</summary>
    public const string Promoted = "CARTELMESSAGE_Promoted", Demoted = "CARTELMESSAGE_Demoted";

    /// <summary>Takes the recipient's name, then entries of the form "troop:count".</summary>
    public const string Donated = "CARTELMESSAGE_TroopsDonated";

    /// <summary>Whose lines these are; empty outside any cartel.</summary>
    public string CartelID = "";

    /// <summary>How often members have asked for troops.</summary>
    public int Pleas;

    protected override string IDPrefix => "cc";

    protected override MetaChatType LineType => NewCartel;

    /// <summary>The chat of the cartel that the player is in now. Every change of cartel empties it.</summary>
    public static CartelChat Of(PlayerProfile profile)
    {
        var chat = profile.State<CartelChat>();
        chat.Capacity = profile.Data.Tunables.ChatCartelMaxMessageCount;
        var cartel = profile.Record.CartelUID?.ToString() ?? "";
        if (chat.CartelID != cartel)
            (chat.CartelID, chat.Lines, chat.NextTalk, chat.OwedReply) = (cartel, [], null, null);
        return chat;
    }

    /// <summary>Leaders and elders see it until it is removed.</summary>
    public MetaChatMessage AskToJoin(ChatAuthor author, DateTime at) =>
        Add(author.Writes(CartelJoinRequest, at, [author.Name, "", $"{author.ID}", "", $"{author.XP}"]));

    /// <param name="text">What the player typed, or for any other author a text's key.</param>
    /// <returns>The line, whose slots <see cref="TroopRequestLine"/> reads and fills.</returns>
    public MetaChatMessage AskForTroops(ChatAuthor author, DateTime at, string text, int slots) =>
        Say(author, at, ChatKeys.TroopRequest, text, $"{slots}", $"{slots}");

    protected override bool WaitsForAnswer(MetaChatMessage line) =>
        line.MsgType == CartelJoinRequest || TroopRequestLine.Read(line) is { SlotsRemaining: > 0 };
}
