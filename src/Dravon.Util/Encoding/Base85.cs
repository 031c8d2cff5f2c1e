using System.Text;

namespace QOR;

/// <summary>The checking form of <see cref="Base85V2"/> for symbols held as bytes: damage is an exception.</summary>
public static class Base85
{
    public static byte[] Encode(byte[] src) => Encoding.ASCII.GetBytes(Base85V2.Encode(src));

    /// <exception cref="OverflowException">A symbol is foreign, or digits and pads do not agree.</exception>
    public static byte[] Decode(byte[] src) =>
        Base85V2.Decode(Encoding.Latin1.GetString(src)) ?? throw new OverflowException("The text is no Base85.");
}
