namespace QORSystem.Text;

/// <summary>The text encodings of the wire and of typed text.</summary>
public static class Encoding
{
    public static System.Text.Encoding ASCII => System.Text.Encoding.ASCII;

    /// <summary>UTF-16, little-endian.</summary>
    public static System.Text.Encoding Unicode => System.Text.Encoding.Unicode;
}
