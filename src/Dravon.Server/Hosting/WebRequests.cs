using System.Buffers.Text;
using System.Net.Sockets;
using System.Text;

namespace Dravon.Server;

/// <summary>Reads the web requests of one connection, one after another.</summary>
sealed class WebRequests(Socket connection)
{
    const int LongestHead = 16 << 10, LongestBody = 1 << 20;

    byte[] buffer = new byte[4 << 10];
    int filled;

    /// <summary>Waits for the next request.</summary>
    /// <returns>Null when the client has closed the connection.</returns>
    /// <exception cref="InvalidDataException">What came is no request, or too long for one of ours.</exception>
    public WebRequest? Next()
    {
        int headLength;
        while ((headLength = buffer.AsSpan(0, filled).IndexOf("\r\n\r\n"u8)) < 0)
        {
            if (filled >= LongestHead)
                throw new InvalidDataException();
            if (!Receive())
                return null;
        }

        var lines = Encoding.ASCII.GetString(buffer, 0, headLength).Split("\r\n");
        if (lines[0].Split(' ') is not [_, ['/', ..] target, _])
            throw new InvalidDataException();

        var (start, length) = (headLength + 4, BodyLength(lines));
        if (buffer.Length < start + length)
            Array.Resize(ref buffer, start + length);
        while (filled < start + length)
        {
            if (!Receive())
                return null;
        }

        var body = buffer[start..(start + length)];
        filled -= start + length;
        buffer.AsSpan(start + length, filled).CopyTo(buffer);
        return new WebRequest(target, body);
    }

    /// <summary>Our clients always name the length. A body in chunks would be taken for the next request.</summary>
    static int BodyLength(string[] lines)
    {
        const string Length = "Content-Length:", Encoding = "Transfer-Encoding:";
        var length = 0;
        foreach (var line in lines)
        {
            if (line.StartsWith(Encoding, StringComparison.OrdinalIgnoreCase)
                || (line.StartsWith(Length, StringComparison.OrdinalIgnoreCase)
                    && (!int.TryParse(line.AsSpan(Length.Length), out length) || length is < 0 or > LongestBody)))
                throw new InvalidDataException();
        }

        return length;
    }

    bool Receive()
    {
        if (filled == buffer.Length)
            Array.Resize(ref buffer, buffer.Length * 2);

        var received = connection.Receive(buffer.AsSpan(filled));
        filled += received;
        return received > 0;
    }
}

/// <summary>What a client asked for, and what it sent along.</summary>
sealed class WebRequest(string target, byte[] body)
{
    /// <summary>The steps of the path. One that ends in "/" has an empty last step.</summary>
    public string[] Steps { get; } =
        Array.ConvertAll(target.Split('?')[0][1..].Split('/'), Uri.UnescapeDataString);

    /// <summary>A command's tag and cipher text. Short ones come in the address, others as a form's file.</summary>
    /// <returns>Empty if the request holds no such thing.</returns>
    public byte[] Message() => body.Length > 0 ? FormFile() : [.. FromQuery("H="), .. FromQuery("Q=")];

    byte[] FromQuery(string name)
    {
        var query = target.AsSpan(target.IndexOf('?') + 1);
        foreach (var place in query.Split('&'))
        {
            var part = query[place];
            if (part.StartsWith(name, StringComparison.Ordinal))
            {
                try
                {
                    return Base64Url.DecodeFromChars(Uri.UnescapeDataString(part[name.Length..]));
                }
                catch (FormatException)
                {
                    return [];
                }
            }
        }

        return [];
    }

    /// <summary>The form's only part. The form's first line stands at the part's end again.</summary>
    byte[] FormFile()
    {
        var form = body.AsSpan();
        var (lineEnd, start) = (form.IndexOf("\r\n"u8), form.IndexOf("\r\n\r\n"u8) + 4);
        if (lineEnd < 0 || start < lineEnd + 4)
            return [];

        var end = form.LastIndexOf(form[..lineEnd]) - 2;
        return end > start ? body[start..end] : [];
    }
}
