using System.Xml;
using System.Xml.Linq;

namespace Dravon.Engine;

/// <summary>One file on its way to becoming an asset. Its reader reports what is wrong and reads on.</summary>
public sealed class ContentFile(string path, byte[] bytes)
{
    /// <summary>From the content's root, with extension.</summary>
    public string Path => path;

    public byte[] Bytes => bytes;

    /// <summary>Without folders and extension.</summary>
    public string Name => System.IO.Path.GetFileNameWithoutExtension(path);

    public string Text => new TextFile(bytes).Text;

    /// <summary>Assets within the file, such as the meshes of a model. "file#name" finds them by their names.</summary>
    public List<EngineObject> Parts { get; } = [];

    /// <summary>The root element, whose nodes know their lines.</summary>
    /// <exception cref="XmlException">It is no XML; a reader may leave that to its caller.</exception>
    public XElement Xml() => XElement.Load(new MemoryStream(bytes), LoadOptions.SetLineInfo);

    /// <summary>What another thread has already made of it, for its reader.</summary>
    internal object? Prepared { get; set; }

    public void Error(XObject at, string text) => Error(((IXmlLineInfo)at).LineNumber, text);

    public void Error(int line, string text) => Log.Error($"{path}({line}): {text}");

    public void Error(string text) => Log.Error($"{path}: {text}");
}
