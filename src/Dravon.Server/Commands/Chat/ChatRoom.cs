using System.Security.Cryptography;
using System.Text;

namespace Dravon.Server;

/// <summary>The recent lines of one chat, as one player's world has them.</summary>
public abstract class ChatRoom
{
    /// <summary>Newest first. A line may be changed in place: readers hear of it by the hash.</summary>
    public List<MetaChatMessage> Lines = [];

    /// <summary>The room counts for itself, so that reading a chat never moves the ids of cards.</summary>
    public long LastLine;

    /// <summary>Where the captains' small talk stands.</summary>
    public DateTime? NextTalk;
    public int TopicsRaised;
    public MetaID? LastTalker;
    public string? OwedReply;

    protected int Capacity { get; set; }

    protected abstract string IDPrefix { get; }

    protected abstract MetaChatType LineType { get; }

    /// <param name="texts">A text's key, then its parameters.</param>
    public MetaChatMessage Say(ChatAuthor author, DateTime at, params string[] texts) =>
        Add(author.Writes(LineType, at, texts));

    public MetaChatMessage? Find(MetaID id) => Lines.Find(line => line.InternalID == id);

    public bool Remove(MetaID id) => Lines.RemoveAll(line => line.InternalID == id) > 0;

    /// <summary>The newest lines; none, and no hash, if they are those that the reader has.</summary>
    internal MetaChatMessageAll Read(string room, string knownHash, int count)
    {
        List<MetaChatMessage> lines = [.. Lines.Take(count)];
        var digest = SHA256.HashData(Encoding.UTF8.GetBytes(WireJson.Write(lines)));
        var hash = $"{room}:{Convert.ToHexString(digest, 0, 8)}";
        return hash == knownHash ? new() { Hash = "" } : new() { Hash = hash, Messages = lines };
    }

    /// <summary>Puts the line where its time belongs, and makes room for it.</summary>
    protected MetaChatMessage Add(MetaChatMessage line)
    {
        line.InternalID = new MetaID($"{IDPrefix}{++LastLine}");
        var place = Lines.FindIndex(other => other.TimeStamp!.Time <= line.TimeStamp!.Time);
        Lines.Insert(place < 0 ? Lines.Count : place, line);
        while (Lines.Count > Capacity)
        {
            var oldest = Lines.FindLastIndex(other => !WaitsForAnswer(other));
            Lines.RemoveAt(oldest > 0 ? oldest : Lines.Count - 1);
        }

        return line;
    }

    /// <summary>Such a line is the last to be pushed out by newer ones.</summary>
    protected virtual bool WaitsForAnswer(MetaChatMessage line) => false;
}
