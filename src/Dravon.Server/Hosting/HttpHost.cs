using System.Buffers.Text;
using System.Net;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Options;

namespace Dravon.Server;

/// <summary>
/// Brings web requests to the game server. It is the bare web server: no host that would claim the process.
/// </summary>
sealed class HttpHost : IHttpApplication<HttpContext>, IDisposable
{
    public const int AnyPort = 0;

    const int LongestCommand = 1 << 20;

    readonly GameServer game;
    readonly KestrelServer web;

    /// <exception cref="IOException">The port is taken.</exception>
    public HttpHost(GameServer game, int port)
    {
        this.game = game;
        var options =
            new KestrelServerOptions { AddServerHeader = false, Limits = { MaxRequestBodySize = LongestCommand } };
        options.Listen(IPAddress.Loopback, port);
        var sockets =
            new SocketTransportFactory(Options.Create(new SocketTransportOptions()), NullLoggerFactory.Instance);
        web = new KestrelServer(Options.Create(options), sockets, NullLoggerFactory.Instance);
        web.StartAsync(this, CancellationToken.None).GetAwaiter().GetResult();
        Url = web.Features.GetRequiredFeature<IServerAddressesFeature>().Addresses.First() + "/";
    }

    public string Url { get; }

    public HttpContext CreateContext(IFeatureCollection contextFeatures) => new DefaultHttpContext(contextFeatures);

    /// <summary>The routes, by the steps of the path. One that ends in "/" has an empty last step.</summary>
    public Task ProcessRequestAsync(HttpContext context) => context.Request.Path.Value?.Split('/') switch
    {
        ["", "TC2", ""] => context.Response.WriteAsync(game.AnswerProbe()),
        ["", var command, ""] => AnswerCommand(context, command),
        ["", "cdn", .. var steps] => SendFile(context, game.Delivery.PatchFile(steps)),
        ["", "content", "offers" or "packs" or "events", .. var steps] =>
            SendFile(context, game.Delivery.Picture(steps)),
        ["", "pages", var name] => SendPage(context, name),
        _ => NotFound(context),
    };

    public void DisposeContext(HttpContext context, Exception? exception)
    {
    }

    public void Dispose() => web.Dispose();

    static Task NotFound(HttpContext context)
    {
        context.Response.StatusCode = StatusCodes.Status404NotFound;
        return Task.CompletedTask;
    }

    static async Task SendFile(HttpContext context, string? file)
    {
        if (file == null)
        {
            await NotFound(context);
            return;
        }

        var bytes = await File.ReadAllBytesAsync(file);
        context.Response.ContentLength = bytes.Length;
        await context.Response.BodyWriter.WriteAsync(bytes);
    }

    /// <returns>The tag, then the cipher text; empty if the request holds no such thing.</returns>
    static async ValueTask<byte[]> ReadCommand(HttpRequest request)
    {
        try
        {
            if (!request.HasFormContentType)
            {
                var (tag, cipher) = (request.Query["H"].ToString(), request.Query["Q"].ToString());
                return [.. Base64Url.DecodeFromChars(tag), .. Base64Url.DecodeFromChars(cipher)];
            }

            if ((await request.ReadFormAsync()).Files["HB"] is not { } part)
                return [];

            var message = new byte[part.Length];
            await part.OpenReadStream().ReadExactlyAsync(message);
            return message;
        }
        catch (Exception e) when (e is FormatException or InvalidDataException or IOException)
        {
            return [];
        }
    }

    Task SendPage(HttpContext context, string name)
    {
        var style = name.EndsWith(".css", StringComparison.Ordinal);
        context.Response.ContentType = style ? "text/css" : "text/html; charset=utf-8";
        return SendFile(context, game.Delivery.Page(name));
    }

    async Task AnswerCommand(HttpContext context, string name)
    {
        var message = await ReadCommand(context.Request);
        var tagLength = Math.Min(message.Length, Envelope.TagLength);
        var reply = game.Answer(name, message.AsSpan(0, tagLength), message.AsSpan(tagLength));
        context.Response.ContentType = "application/octet-stream";
        context.Response.ContentLength = reply.Length;
        await context.Response.BodyWriter.WriteAsync(reply);
    }
}
