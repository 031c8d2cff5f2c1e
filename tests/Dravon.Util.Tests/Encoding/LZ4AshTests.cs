/*
 * Checks LZ4Ash, whose frame is the raw length in four bytes, low byte first, followed by a plain
 * LZ4 block. Fixed frames pin the output of Pack, K4os reads and writes the same blocks to prove
 * the format, and damaged frames show what Unpack refuses. Sample draws from a seeded generator,
 * so a failure comes back on the next run.
 */
using K4os.Compression.LZ4;

namespace Dravon.Util.Tests;

public class LZ4AshTests
{
    /// <summary>
    /// A token's high half counts literals, its low half the match length less 4, and 15 goes on in
    /// further bytes. For 100 zeros, 1F and 4B give one literal and a match of 4 + 15 + 75 = 94 at
    /// distance 1; 50 brings the last five literals.
    /// </summary>
    [Theory]
    [InlineData(0, "0000000000")]
    [InlineData(12, "0C000000C0000000000000000000000000")] // too short to be searched
    [InlineData(100, "640000001F0001004B500000000000")]
    public void Zeros_pack_to_the_known_frames(int count, string frame) =>
        Assert.Equal(frame, Convert.ToHexString(LZ4Ash.Pack(new byte[count])));

    /// <summary>
    /// From 15 literals on, the count spills into extra bytes: 270 - 15 = 255 takes FF 00, so the
    /// frame has 4 + 1 + 2 + 270 = 277 bytes.
    /// </summary>
    [Theory]
    [InlineData(15, 21)]
    [InlineData(270, 277)]
    [InlineData(5000, 5025)]
    public void Noise_grows_only_by_its_length_bytes(int count, int packed) =>
        Assert.Equal(packed, LZ4Ash.Pack(Sample(new Rand.RandClass(1), count, repeats: false)).Length);

    [Fact]
    public void Blocks_pass_between_ours_and_another_library_both_ways()
    {
        var chance = new Rand.RandClass(2);
        foreach (var length in Enumerable.Range(1, 400).Concat([5000, 70_000, 300_000]))
        {
            var raw = Sample(chance, length, repeats: true);
            var ours = LZ4Ash.Pack(raw);
            var back = new byte[length];
            Assert.Equal(length, LZ4Codec.Decode(ours.AsSpan(4), back));
            Assert.True(raw.SequenceEqual(back));

            var theirs = new byte[4 + LZ4Codec.MaximumOutputSize(length)];
            LZ4Ash.PutUint32(theirs, (uint)length);
            var end = 4 + LZ4Codec.Encode(raw, theirs.AsSpan(4), length % 2 == 0 ? LZ4Level.L00_FAST : LZ4Level.L09_HC);
            Assert.True(raw.SequenceEqual(LZ4Ash.Unpack(theirs.AsSpan(0, end))));
            Assert.True(raw.SequenceEqual(LZ4Ash.Unpack(ours)));
        }
    }

    [Theory]
    [InlineData("010000")] // no whole header
    [InlineData("0000000000")] // an empty payload
    [InlineData("0000007E00")] // five bytes that ask for 2 GB
    [InlineData("020000001041")] // gives less than it says
    [InlineData("01000000204142")] // gives more
    [InlineData("0A000000104100005041414141" + "41")] // offset 0
    [InlineData("0A000000104102005041414141" + "41")] // points before the start
    [InlineData("FF000000F0FF")] // ends inside a length
    public void A_damaged_frame_is_refused_and_leaves_the_destination_alone(string frame)
    {
        byte[]? raw = null;

        Assert.Equal(0, LZ4Ash.Unpack(Convert.FromHexString(frame), ref raw));
        Assert.Null(raw);
    }

    [Fact]
    public void Random_damage_never_writes_beyond_the_raw_length()
    {
        var chance = new Rand.RandClass(3);
        var frame = LZ4Ash.Pack(Sample(chance, 600, repeats: true));
        var roomy = new byte[700];
        for (var round = 0; round < 50_000; round++)
        {
            // The range copies the frame, so damage does not add up over the rounds. At least five
            // bytes stay and damage starts at index 4, which spares the length field, so a frame
            // that passes still has to give 600.
            var damaged = frame[..(round % 3 == 0 ? chance.RandomInt(5, frame.Length) : frame.Length)];
            damaged[chance.RandomInt(4, damaged.Length)] = (byte)chance.Random32();

            Assert.True(LZ4Ash.UnpackManaged(damaged, ref roomy) is 0 or 600);
            Assert.False(roomy.AsSpan(600).ContainsAnyExcept((byte)0));
        }
    }

    /// <summary>Noise; with repeats, mixed with copies of all lengths and distances, overlapping ones too.</summary>
    static byte[] Sample(Rand.RandClass chance, int length, bool repeats)
    {
        var bytes = new byte[length];
        chance.RandomFloatill(bytes, (uint)length);
        // Starts at 1, since a copy needs a byte before it. Distances reach 2^17, further than the
        // 65,535 an LZ4 offset can express.
        for (var at = 1; repeats && at < length; at += chance.RandomInt(1 << chance.RandomInt(11)))
        {
            var distance = 1 + chance.RandomInt(Math.Min(at, 1 << chance.RandomInt(18)));
            for (var left = 1 + chance.RandomInt(1 << chance.RandomInt(10)); left > 0 && at < length; left--, at++)
                bytes[at] = bytes[at - distance];
        }

        return bytes;
    }
}
