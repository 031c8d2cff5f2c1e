using System.Text;

namespace Dravon.Engine;

/// <summary>A file of content as it is.</summary>
public sealed class TextFile(byte[] bytes) : EngineObject
{
    public byte[] Bytes => bytes;

    public string Text => field ??= Encoding.UTF8.GetString(bytes).TrimStart('\ufeff');
}
