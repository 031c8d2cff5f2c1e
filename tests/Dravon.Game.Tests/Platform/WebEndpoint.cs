using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Dravon.Game.Tests;

/// <summary>An outside service on loopback, which notes what it is asked.</summary>
sealed class WebEndpoint : IDisposable
{
    readonly HttpListener listener = new();

    /// <param name="answer">Null refuses.</param>
    public WebEndpoint(Func<Request, string?> answer)
    {
        using (var probe = new TcpListener(IPAddress.Loopback, 0))
        {
            probe.Start();
            Url = $"http://{probe.LocalEndpoint}";
        }

        listener.Prefixes.Add(Url + "/");
        listener.Start();
        _ = Task.Run(() => Serve(answer));
    }

    public string Url { get; }

    public ConcurrentQueue<Request> Requests { get; } = [];

    public void Dispose() => listener.Close();

    async Task Serve(Func<Request, string?> answer)
    {
        while (listener.IsListening)
        {
            var context = await listener.GetContextAsync();
            using var body = new StreamReader(context.Request.InputStream);
            var request = new Request(
                $"{context.Request.HttpMethod} {context.Request.RawUrl}", context.Request.ContentType,
                context.Request.Headers["Authorization"], await body.ReadToEndAsync());
            Requests.Enqueue(request);
            var reply = answer(request);
            context.Response.StatusCode = (int)(reply == null ? HttpStatusCode.Unauthorized : HttpStatusCode.OK);
            context.Response.Close(Encoding.UTF8.GetBytes(reply ?? ""), willBlock: true);
        }
    }

    public sealed record Request(string Line, string? MediaType, string? Authorization, string Body);
}
