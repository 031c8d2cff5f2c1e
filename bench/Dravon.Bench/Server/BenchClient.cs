using System.Buffers.Text;
using System.Text.Json;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>A client without a frame loop: the game's own encoding, and a care for nonces.</summary>
/// <param name="deliver">Brings a sealed command to the server and returns the reply; it may throw.</param>
sealed class BenchClient(ServerAccess access, Func<string, byte[]?, byte[]> deliver)
{
    readonly ClientCipher cipher = new(access);

    public string Profile { get; set; } = "";

    public string Session { get; set; } = "NewUser";

    public int Nonce { get; set; }

    /// <summary>One connection, one command at a time.</summary>
    public static BenchClient OverHttp(ServerAccess access) => new(access, (path, data) =>
    {
        const string Border = "end-of-command";
        var address = new Uri(access.Url + path);
        if (data == null)
            return LocalWeb.Ask("GET", address, "", [], null, default).Body;

        var form = new WebPart("HB", data, "HB.dat").AsForm(Border);
        var headers = $"Content-Type: multipart/form-data; boundary={Border}\r\nContent-Length: {form.Length}\r\n";
        return LocalWeb.Ask("POST", address, headers, form, null, default).Body;
    });

    public static BenchClient Direct(ServerAccess access, GameServer server) => new(access, (path, data) =>
    {
        var words = Uri.UnescapeDataString(path).Split(["/?Q=", "&H=", "/"], StringSplitOptions.None);
        data ??= [.. Base64Url.DecodeFromChars(words[2]), .. Base64Url.DecodeFromChars(words[1])];
        return server.Answer(words[0], data.AsSpan(..Envelope.TagLength), data.AsSpan(Envelope.TagLength..));
    });

    public static string? ErrorOf(JsonElement[] lines) => lines
        .Where(line => line.Kind == MetaMessageResponseID.ResponseError)
        .Select(line => WireJson.Read<MetaUTF8String>(line.GetProperty("Str")).Text).FirstOrDefault();

    public void CreateProfile()
    {
        var (strs, ints) = Send("CreateProfile")[0].Lists();
        (Profile, Session, Nonce) = (strs[0], strs[1], ints[0]);
    }

    /// <exception cref="InvalidDataException">The reply is unsound, or an error.</exception>
    public JsonElement[] Send(
        string command, string[]? strs = null, int[]? ints = null, string[]? ids = null, int retry = 0)
    {
        var lines = SendBody(command, Body(strs, ints, ids, retry));
        return ErrorOf(lines) is { } error ? throw new InvalidDataException($"{command}: {error}") : lines;
    }

    public string Body(string[]? strs, int[]? ints, string[]? ids, int retry = 0) =>
        Json.Write(
            new { strs, ints, UIDs = ids, nonce = Nonce, sessionID = Session, sessionRandom = "1", retry, time = 0 });

    public JsonElement[] SendBody(string command, string body)
    {
        var (path, data) = cipher.Seal(command, body);
        var lines = Open(deliver(path, data));
        Follow(command, lines);
        return lines;
    }

    /// <summary>Takes the next nonce from a reply.</summary>
    public void Follow(string command, JsonElement[] lines)
    {
        if (lines is [{ Kind: MetaMessageResponseID.ResponseOpen } open, ..] && !command.EndsWith('Q'))
            Nonce = open.GetProperty("nonce").GetInt32();
    }

    public JsonElement[] Open(byte[] reply) =>
        [.. (cipher.Open(reply, out var problem) ?? throw new InvalidDataException(problem)).EnumerateArray()];
}
