using System.Text;

namespace Dravon.Engine;

/// <summary>The one binary field of a posted form.</summary>
/// <param name="FileName">Without one, servers read the bytes as text.</param>
public sealed record WebPart(
    string Name, byte[] Bytes, string FileName = "data.dat", string MediaType = "application/octet-stream")
{
    /// <param name="border">Parts the fields, so it must not occur in them.</param>
    internal byte[] AsForm(string border) =>
    [
        .. Encoding.UTF8.GetBytes(
            $"--{border}\r\nContent-Type: {MediaType}\r\n"
            + $"Content-Disposition: form-data; name={Name}; filename={FileName}\r\n\r\n"),
        .. Bytes,
        .. Encoding.UTF8.GetBytes($"\r\n--{border}--\r\n"),
    ];
}
