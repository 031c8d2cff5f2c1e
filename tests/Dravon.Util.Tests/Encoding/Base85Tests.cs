/*
 * Pins the text form of Base85V2 by known pairs, then sends random bytes there and back and tries
 * damaged text. The buffer forms need GetEncodeLen or GetDecodeLen called first, to size the
 * destination and to be passed along. Base85 is checked for its round trip alone.
 */
namespace Dravon.Util.Tests;

public class Base85Tests
{
    [Fact]
    public void The_alphabet_is_printable_ASCII_without_the_separators() => Assert.Equal(
        Base85V2.Alphabet,
        string.Concat(Enumerable.Range('!', '~' - '!' + 1).Select(code => (char)code).Except("\"&:;<>?\\|")));

    /// <summary>
    /// Four bytes, high byte first, make five digits written lowest first, so 00000055 (85) is
    /// "!#!!!". A shorter tail ends in one "&gt;" per missing byte and drops its high zero digits:
    /// FFFF is 0 + 6*85 + 9*7225, thus "!),&gt;&gt;".
    /// </summary>
    [Theory]
    [InlineData("", "")]
    [InlineData("00", "!>>>")]
    [InlineData("0005", "(>>")]
    [InlineData("000001", "#>")]
    [InlineData("FFFF", "!),>>")]
    [InlineData("00000055", "!#!!!")]
    public void Known_bytes_and_texts_turn_into_each_other(string hex, string text)
    {
        Assert.Equal(text, Base85V2.Encode(Convert.FromHexString(hex)));
        Assert.Equal(hex, Convert.ToHexString(Base85V2.Decode(text)!));
    }

    [Fact]
    public void Every_length_comes_back_through_text_and_through_buffers()
    {
        var chance = new Rand.RandClass(1);
        for (var length = 0u; length < 200; length++)
        {
            var bytes = new byte[length];
            chance.RandomFloatill(bytes, length);
            var lengths = Base85V2.GetEncodeLen(bytes);
            var symbols = new byte[lengths.DstLen];
            Base85V2.Encode(bytes, symbols, lengths);
            var back = new byte[length];
            Base85V2.Decode(symbols, back, Base85V2.GetDecodeLen(symbols));

            Assert.Equal(bytes, back);
            Assert.Equal(bytes, Base85V2.Decode(Base85V2.Encode(bytes)));
            Assert.Equal(bytes, Base85.Decode(Base85.Encode(bytes)));
        }
    }

    [Theory]
    [InlineData("abcdefg")] // digits without a pad
    [InlineData(">>>")] // pads without a digit
    [InlineData("ab>>>>")]
    [InlineData("ab\"de")]
    [InlineData("abcdš")] // its low byte is a symbol
    public void A_damaged_text_is_refused_and_the_unchecked_form_stays_in_its_buffer(string text)
    {
        var lengths = Base85V2.GetDecodeLen(text);

        Assert.Null(Base85V2.Decode(text));
        Base85V2.Decode(text, new byte[lengths.DstLen], lengths);
    }
}
