using Dravon.Server;
using QOR;

namespace Dravon.Bench;

/// <summary>What a megabyte of cards costs on its way: packing, sealing, parsing.</summary>
static class WireBench
{
    [Measurement("wire")]
    static void Run()
    {
        var megabyte = JsonCard.MakeText(1_000_000);
        MeasureLz4(megabyte);
        MeasureCipher(megabyte);
        MeasureJson(JsonCard.MakeText(5_000_000));
    }

    static void MeasureLz4(byte[] raw)
    {
        var frame = new byte[LZ4Ash.CompressBound((uint)raw.Length)];
        var back = new byte[raw.Length];
        var length = 0;
        Probe.Report("pack_us", Probe.Time(() => length = LZ4Ash.PackInto(raw, frame), 60, 0.6), "lz4-dravon");
        var packed = frame[..length];
        Probe.Report("unpack_us", Probe.Time(() => LZ4Ash.Unpack(packed, ref back), 60, 0.6), "lz4-dravon");
        Probe.Report("packed_share", (double)length / raw.Length, "lz4-dravon");
        if (!raw.SequenceEqual(back))
            throw new InvalidDataException("The text did not come back from its frame.");
    }

    static void MeasureCipher(byte[] raw)
    {
        using var envelope = new Envelope(ServerAccess.CreateRandom());
        foreach (var (size, plain) in new[] { ("1mb", raw), ("200b", raw[..200]) })
        {
            var message = envelope.Encrypt(plain);
            Probe.Report($"seal_{size}_us", Probe.Time(() => envelope.Encrypt(plain), 60, 0.6), "aes-dravon");
            Probe.Report($"open_{size}_us", Probe.Time(Open, 60, 0.6), "aes-dravon");

            void Open() => envelope.Open(message.AsSpan(^Envelope.TagLength), message.AsSpan(..^Envelope.TagLength));
        }
    }

    static void MeasureJson(byte[] text)
    {
        MeasureParsing("json-dravon", () => Json.Read<List<JsonCard>>(text).Sum(card => card.Level));
        MeasureParsing("json-dravon-tree", () => ((List<object?>)Json.ReadTree(text)!).Sum(
            card => (long)Member(Member(card, "place"), "row")!));

        static object? Member(object? tree, string key) => ((Dictionary<string, object?>)tree!)[key];
    }

    static void MeasureParsing(string name, Func<long> parse)
    {
        Probe.Report("parse_us", Probe.Time(() => parse(), 15, 1.2), name);
        var before = GC.GetAllocatedBytesForCurrentThread();
        var sum = parse();
        Probe.Report("alloc_bytes", GC.GetAllocatedBytesForCurrentThread() - before, name);
        Console.Error.WriteLine($"{name}: the numbers add up to {sum}");
    }
}
