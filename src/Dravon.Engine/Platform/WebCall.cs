using System.Collections.Concurrent;
using System.Net;
using System.Text;

namespace Dravon.Engine;

/// <summary>A transfer that runs beside the game. A routine may wait for it; disposing it cancels.</summary>
public sealed class WebCall : Wait, IDisposable
{
    internal const int MostBytes = 1 << 30;

    const int BlockBytes = 64 * 1024;
    const string PackagePrefix = "jar:", PackageRoot = "!/assets";

    /// <summary>A transfer of any length may take its time, but not fall silent for longer than this.</summary>
    internal static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(60);

    static readonly UriCreationOptions LetterForLetter = new() { DangerousDisablePathAndQueryCanonicalization = true };
    static readonly Lazy<HttpClient> Remote = new(NewClient);

    static readonly ConcurrentQueue<Task> Awaited = [];

    readonly CancellationTokenSource cancel = new();
    readonly int askedInFrame = Clock.Frame;
    volatile Outcome? outcome;
    volatile float progress;

    /// <param name="mediaType">That of the body; null if there is none.</param>
    WebCall(string url, string method, byte[] body, string? mediaType, string? authorization = null)
    {
        Url = url;
        var transfer = Task.Run(() => Transfer(method, body, mediaType, authorization));
        if (Clock.IsSet)
            Awaited.Enqueue(transfer);
    }

    public string Url { get; }

    /// <summary>On a set clock not in the step that asked, however fast the other side is, if another follows.</summary>
    public bool Done =>
        outcome != null && (!Clock.IsSet || Clock.Frame != askedInFrame || GameLoop.Quitting);

    public override bool Holds => !Done;

    /// <summary>0 to 1; it stays 0 until the end if the other side names no length.</summary>
    public float Progress => Done ? 1 : progress;

    /// <summary>Empty until it is done. An error status may come with a body.</summary>
    public byte[] Bytes => outcome?.Bytes ?? [];

    public string Text => Encoding.UTF8.GetString(Bytes).TrimStart('\uFEFF');

    /// <summary>Null while it runs and if it went well. An error status reads "404 Not Found".</summary>
    public string? Error => outcome?.Error;

    /// <param name="url">http, https, file, or a file of the package: "jar:file://...!/assets/name".</param>
    /// <param name="authorization">The value of the header of that name.</param>
    public static WebCall Get(string url, string? authorization = null) =>
        new(url, "GET", [], null, authorization);

    public static WebCall Post(string url, WebPart part)
    {
        var border = $"{Guid.NewGuid()}";
        return new(url, "POST", part.AsForm(border), $"multipart/form-data; boundary={border}");
    }

    /// <summary>With a body that goes as it is, not as a part of a form.</summary>
    public static WebCall Send(HttpMethod method, string url, byte[] body, string mediaType) =>
        new(url, method.Method, body, mediaType);

    public void Dispose()
    {
        Finish([], "Cancelled");
        cancel.Cancel();
    }

    /// <summary>
    /// A set clock runs far ahead of the real one. It stands still for transfers, so each takes one step, also on a busy
    /// machine.
    /// </summary>
    internal static void CatchUp()
    {
        while (Awaited.TryDequeue(out var transfer))
            transfer.Wait(LongestSilence);
    }

    static HttpClient NewClient() => new(new SocketsHttpHandler
    {
        UseCookies = false,
        AutomaticDecompression = DecompressionMethods.GZip,
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    static string? FileOf(string url)
    {
        if (url.StartsWith(PackagePrefix, StringComparison.Ordinal)
            && url.IndexOf(PackageRoot, StringComparison.Ordinal) is >= 0 and var root)
        {
            return Path.Join(Files.Packaged, url[(root + PackageRoot.Length)..]);
        }

        if (!url.StartsWith("file://", StringComparison.OrdinalIgnoreCase))
            return null;

        // Callers put a plain path behind the scheme, and '#' or '%' may be part of a folder's name.
        var plain = OperatingSystem.IsWindows() ? url["file://".Length..].TrimStart('/') : url["file://".Length..];
        return File.Exists(plain) ? plain : Uri.UnescapeDataString(plain);
    }

    // Only what would break the request line is escaped.
    static Uri Address(string url)
    {
        var sent = new StringBuilder();
        foreach (var rune in url.EnumerateRunes())
            sent.Append(rune.Value is > ' ' and < 0x7F ? rune.ToString() : Uri.EscapeDataString(rune.ToString()));

        var address = new Uri(sent.ToString(), LetterForLetter);
        return address.AbsolutePath.Length > 0 ? address : new Uri(url);
    }

    void Finish(byte[] bytes, string? error) => Interlocked.CompareExchange(ref outcome, new(bytes, error), null);

    async Task Transfer(string method, byte[] body, string? mediaType, string? authorization)
    {
        try
        {
            if (FileOf(Url) is { } file)
                Finish(await File.ReadAllBytesAsync(file, cancel.Token), null);
            else if (Address(Url) is var address && LocalWeb.Reaches(address))
                AskLocally(method, address, body, mediaType, authorization);
            else
                await Request(method, address, body, mediaType, authorization);
        }
        catch (OperationCanceledException)
        {
            Finish([], "Timed out");
        }
        catch (Exception failure) // whatever went wrong, somebody is waiting for the end
        {
            Finish([], failure.Message);
        }
    }

    void AskLocally(string method, Uri address, byte[] body, string? mediaType, string? authorization)
    {
        var headers = mediaType == null ? "" : $"Content-Type: {mediaType}\r\nContent-Length: {body.Length}\r\n";
        if (authorization != null)
            headers += $"Authorization: {authorization}\r\n";

        var (status, answer) = LocalWeb.Ask(method, address, headers, body, share => progress = share, cancel.Token);
        Finish(answer, status.StartsWith('2') ? null : status);
    }

    async Task Request(string method, Uri address, byte[] body, string? mediaType, string? authorization)
    {
        using var request = new HttpRequestMessage(new(method), address);
        if (mediaType != null)
            request.Content = new ByteArrayContent(body) { Headers = { { "Content-Type", mediaType } } };
        if (authorization != null)
            request.Headers.Add("Authorization", authorization);

        cancel.CancelAfter(LongestSilence);
        using var reply = await Remote.Value.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, cancel.Token);
        using var arriving = await reply.Content.ReadAsStreamAsync(cancel.Token);
        var length = reply.Content.Headers.ContentLength ?? 0;
        var arrived = new MemoryStream();
        var block = new byte[length is > 0 and < BlockBytes ? length : BlockBytes];
        for (int got; (got = await arriving.ReadAsync(block, cancel.Token)) > 0;)
        {
            if (arrived.Length + got > MostBytes)
                throw new IOException("The reply is too long.");

            arrived.Write(block, 0, got);
            progress = length > 0 ? (float)arrived.Length / length : 0;
            cancel.CancelAfter(LongestSilence);
        }

        cancel.CancelAfter(Timeout.Infinite);
        Finish(arrived.ToArray(), reply.IsSuccessStatusCode ? null : $"{(int)reply.StatusCode} {reply.ReasonPhrase}");
    }

    sealed record Outcome(byte[] Bytes, string? Error);
}
