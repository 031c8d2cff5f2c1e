/*
 * Adds short attribute readers to XElement that allow for a missing attribute and throw for a
 * wrong one. Number and Flag go through Parsed, which turns a parser's failure into an
 * XmlException; Fault builds that exception for Required and Allow too. The line it gives is the
 * element's, and is 0 unless the XML was loaded with line information.
 */
using System.Globalization;
using System.Xml;
using System.Xml.Linq;

namespace Dravon.Engine;

/// <summary>
/// Attributes of the small XML formats. A wrong one throws an <see cref="XmlException"/> with its line.
/// </summary>
static class XmlAttributes
{
    extension(XElement element)
    {
        public string Kind => element.Name.LocalName;

        public string? Text(string name) => element.Attribute(name)?.Value;

        public string Required(string name) => element.Text(name) ?? throw element.Fault($"\"{name}\" is missing");

        // Parted at any white space; a missing or blank attribute gives an empty array.
        public string[] Words(string name) =>
            element.Text(name)?.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries) ?? [];

        public float Number(string name, float otherwise = 0) => element.Parsed(name, FiniteNumber, otherwise);

        public bool Flag(string name, bool otherwise = false) => element.Parsed(name, bool.Parse, otherwise);

        public T Parsed<T>(string name, Func<string, T> parse, T otherwise)
        {
            // The default is returned unchecked. Only these two kinds of exception are given a
            // line; others pass through as they are.
            try
            {
                return element.Text(name) is { } text ? parse(text) : otherwise;
            }
            catch (Exception failure) when (failure is FormatException or ArgumentException)
            {
                throw element.Fault($"{name}=\"{element.Text(name)}\": {failure.Message}");
            }
        }

        /// <summary>
        /// Refuses attributes other than these, which are parted by spaces: a misspelt one would do nothing.
        /// </summary>
        public void Allow(string names)
        {
            foreach (var attribute in element.Attributes())
            {
                if (!names.Split(' ').Contains(attribute.Name.LocalName))
                    throw element.Fault($"\"{attribute.Name}\" is none of: {names}");
            }
        }

        public XmlException Fault(string text) =>
            new($"<{element.Name}>: {text}.", null, ((IXmlLineInfo)element).LineNumber, 1);
    }

    /// <summary>
    /// float.Parse accepts "NaN" and gives infinity for "1e99", so both have to be refused here.
    /// </summary>
    static float FiniteNumber(string text) =>
        float.Parse(text, CultureInfo.InvariantCulture) is var number && float.IsFinite(number)
            ? number
            : throw new FormatException("it must be finite");
}
