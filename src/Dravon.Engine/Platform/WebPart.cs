namespace Dravon.Engine;

/// <summary>The one binary field of a posted form.</summary>
/// <param name="FileName">Without one, servers read the bytes as text.</param>
public sealed record WebPart(
    string Name, byte[] Bytes, string FileName = "data.dat", string MediaType = "application/octet-stream");
