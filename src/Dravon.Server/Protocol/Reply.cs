using System.Buffers;
using System.Text;
using System.Text.Json;
using static Dravon.Cards.MetaMessageResponseID;

namespace Dravon.Server;

/// <summary>What a command tells its client beyond the changes of the profile, which go along by themselves.</summary>
public sealed class Reply
{
    const string GracefulFail = "GracefulFail";

    /// <summary>
    /// All lines that there are. Cards come before what speaks of them, and the command's own answer last.
    /// </summary>
    static readonly MetaMessageResponseID[] Order =
    [
        ResponseOpen, ResponseError, ResponseRemoveCard, ResponseCard, ResponseCards, ResponseProfile, ResponseTroops,
        ResponseBattleLog, ResponseCommand, ResponseMetaMissionStats, ResponseMessages, ResponseCartelOverview,
        ResponseCartel, ResponseCartelMembers, ResponseChatMessage, ResponseTimeSync, ResponseVeryRawRewards,
        ResponseRawRewards, ResponseGeneric,
    ];

    static readonly JsonWriterOptions Relaxed = new() { Encoder = WireJson.Options.Encoder };

    readonly List<(MetaMessageResponseID Kind, object Content)> lines = [];
    readonly HashSet<MetaID> resent = [];
    string? error;

    public bool IsRefused { get; private set; }

    internal bool HasFailed => error != null && !IsRefused;

    /// <summary>
    /// Says no to something that a player can cause, and undoes whatever the command has changed. Most callers hear no
    /// error, so the cards that the command named go along as they really are. Never for a command of the boot.
    /// Of the lines, only those that are sent after it go along.
    /// </summary>
    public void Refuse(string reason)
    {
        Fail($"{GracefulFail}:{reason}");
        IsRefused = true;
    }

    /// <summary>Undoes the command and makes the client restart. Only for what no honest client sends.</summary>
    /// <param name="name">One of <see cref="ServerErrors"/>.</param>
    public void Fail(string name = ServerErrors.Refused)
    {
        error = name;
        IsRefused = false;
        lines.Clear();
    }

    /// <summary>The command's own answer as one record.</summary>
    public void Answer(object record) => Send(ResponseGeneric, record);

    /// <summary>The command's own answer as lists.</summary>
    public void Answer(string[]? strs, int[]? ints = null) =>
        Send(new CardMessageResponseGeneric { CID = ResponseGeneric, Strs = strs, Ints = ints });

    /// <summary>Gives what reward texts name, and tells what it came to.</summary>
    public void Reveal(
        PlayerProfile profile, IEnumerable<string>? rewards, PlayerProfile.Source source = PlayerProfile.Source.Other)
    {
        List<string> doubles = [];
        Reveal(profile.Grant(rewards, doubles, source), doubles);
    }

    /// <summary>Names what a reward came to, in the order in which it is to be revealed.</summary>
    /// <param name="doubles">By place: the member whom the player had already, and who became medals.</param>
    public void Reveal(IEnumerable<string> granted, IEnumerable<string>? doubles = null) => Send(
        ResponseVeryRawRewards, new MetaVeryRawRewards { FriendlyIDs = [.. granted], Doubles = [.. doubles ?? []] });

    /// <summary>Adds a line that carries a record, or the word of a command line.</summary>
    public void Send(MetaMessageResponseID kind, object record)
    {
        if (!lines.Exists(line => ReferenceEquals(line.Content, record)))
            lines.Add((kind, record));
    }

    /// <summary>Adds a line that carries its members directly, as those of cartels do. Its CID must be set.</summary>
    public void Send(CardMessageResponse line) => lines.Add((line.CID, line));

    /// <summary>Sends these cards even if they have not changed, also with a refusal.</summary>
    public void Resend(params IEnumerable<MetaID> cards) => resent.UnionWith(cards);

    internal void Report(PlayerProfile profile, ProfileChanges changes)
    {
        foreach (var id in changes.RemovedCards)
            Send(ResponseRemoveCard, new CardMessageInternalID { IID = id });

        // In the order of the profile, as the changes are anyway.
        var cards = changes.Cards.ConvertAll(change => new MetaCard { J = change.Json });
        if (resent.Count > 0)
        {
            resent.UnionWith(changes.Cards.Select(change => change.Card.IID));
            cards = [.. profile.Cards.Where(card => resent.Contains(card.IID)).Select(PackedCard.Pack)];
        }

        if (cards is [var only])
            Send(ResponseCard, only);
        else if (cards.Count > 0)
            Send(ResponseCards, cards);

        foreach (var (_, state, _) in changes.States)
        {
            if (LineOf(state) is { } kind)
                Send(kind, state);
        }
    }

    /// <param name="nextNonce">Null for a reply that the client does not count.</param>
    /// <returns>The JSON array of all lines, in ASCII.</returns>
    internal byte[] Write(int? nextNonce)
    {
        if (nextNonce is { } nonce)
            Send(new CardMessageResponseOpen { CID = ResponseOpen, Nonce = nonce });
        if (error != null)
            Send(new ErrorLine { CID = ResponseError, Str = new MetaUTF8String(error) });

        const int Usual = 1024;
        var text = new ArrayBufferWriter<byte>(Usual);
        using (var json = new Utf8JsonWriter(text, Relaxed))
        {
            json.WriteStartArray();
            foreach (var next in Order)
            {
                foreach (var (kind, content) in lines)
                {
                    if (kind == next)
                        WriteLine(json, kind, content);
                }
            }

            json.WriteEndArray();
        }

        return Ascii.IsValid(text.WrittenSpan) ? text.WrittenSpan.ToArray() : EscapeBeyondAscii(text.WrittenSpan);
    }

    static MetaMessageResponseID? LineOf(object state) => state switch
    {
        Profile => ResponseProfile,
        MetaTroops => ResponseTroops,
        List<MetaBattleLog> => ResponseBattleLog,
        MetaMissionStat => ResponseMetaMissionStats,
        _ => null,
    };

    static void WriteLine(Utf8JsonWriter json, MetaMessageResponseID kind, object content)
    {
        if (content is CardMessageResponse)
        {
            JsonSerializer.Serialize(json, content, content.GetType(), WireJson.Options);
            return;
        }

        json.WriteStartObject();
        json.WriteNumber("CID", (int)kind);
        json.WriteString("DataObject", content as string ?? WireJson.Write(content));
        json.WriteEndObject();
    }

    static byte[] EscapeBeyondAscii(ReadOnlySpan<byte> json)
    {
        var escaped = new StringBuilder(json.Length);
        foreach (var letter in Encoding.UTF8.GetString(json))
        {
            if (char.IsAscii(letter))
                escaped.Append(letter);
            else
                escaped.Append($"\\u{(int)letter:x4}");
        }

        return Encoding.ASCII.GetBytes(escaped.ToString());
    }

    sealed class ErrorLine : CardMessageResponse
    {
        public MetaUTF8String? Str;
    }
}
