using System.Diagnostics;
using System.Text;
using Dravon.Server;
using QOR;

namespace Dravon.Bench;

/// <summary>Hands damaged replies to the client and damaged commands to the server. Each must end in a value.</summary>
static partial class DamageBench
{
    const double SlowSeconds = 0.1;

    static readonly (string Name, string[]? Strs, int[]? Ints, string[]? Ids)[] Commands =
    [
        ("AssignIIDs", null, null, ["b47", "s5", "s4", "s3", "s2"]),
        ("LevelUp", [], [0, 1], ["b42"]),
        ("StartBuilding", ["buildingGoldMine"], [5, 13, 0], null),
        ("MoveLandNItems2", ["""[{"internalID":"b43","XYAFs":[6,14,0,0]}]""", "[6,15,1]"], [0], null),
        ("StartMission", ["tut1", ""], null, null),
        ("EndMission3", ["""{"w":true,"h":100,"m":[1,2,3,4,5],"x":[1],"y":[1],"p":[9]}""", ""], null, null),
        ("ProfileRename", [MetaUTF8String.Encode("Zoë")], null, null),
        ("SetClientData2Q", ["a", "b"], null, null),
        ("GenerateCode", null, null, null),
    ];

    static int crashes, slow, lost, requests;

    [Measurement("damage")]
    static void Run(int seconds = 50)
    {
        var seed = Workbench.ReportSeed();
        var clock = Stopwatch.StartNew();
        var end = seconds - 4;
        bool InFirstHalf() => clock.Elapsed.TotalSeconds < end / 2.0;
        var servers = Enumerable.Range(1, 3)
            .Select(i => new Thread(() => DamageRequests(new Random(seed + i), InFirstHalf)))
            .ToList();

        servers.ForEach(server => server.Start());
        DamageReplies(new Random(seed), InFirstHalf);
        servers.ForEach(server => server.Join());
        DamageFiles(new Random(seed), () => clock.Elapsed.TotalSeconds < end);

        Probe.Report("requests", requests);
        Probe.Report("crashes", crashes);
        Probe.Report("slow", slow);
        Probe.Report("lost", lost);
    }

    /// <summary>Data files, scenes and patches get the second half of the time.</summary>
    static partial void DamageFiles(Random chance, Func<bool> goOn);

    /// <summary>Counts what throws or takes too much of the processor's time.</summary>
    static void Try(byte[] input, Action read)
    {
        var start = Probe.ThreadNs();
        try
        {
            read();
        }
        catch (Exception e)
        {
            Console.Error.WriteLine($"{Convert.ToBase64String(input)}: {e}");
            Interlocked.Increment(ref crashes);
        }

        if ((Probe.ThreadNs() - start) / 1e9 > SlowSeconds)
            Interlocked.Increment(ref slow);
    }

    static void DamageReplies(Random chance, Func<bool> goOn)
    {
        var access = ServerAccess.CreateRandom();
        var (profileReply, replies) = SoundReplies(access);
        using var envelope = new Envelope(access);
        using var loop = GameLoop.Headless();
        ServerDataManager.Access = new(access);
        var (profile, transport) = (ProfileManager.Instance, ServerDataManager.Instance);
        profile.ClearCards();

        long count = 0, heapAtStart = 0;
        for (; goOn(); count++)
        {
            if (count % 1000 == 0)
            {
                profile.ClearCards();
                Receive(envelope.Seal(Encoding.ASCII.GetBytes(profileReply)));
            }

            if (count == 10_000)
                heapAtStart = GC.GetTotalMemory(forceFullCollection: true);

            var text = chance.Next(50) == 0 ? profileReply : replies[chance.Next(replies.Length)];
            var reply = chance.Next(3) switch
            {
                0 => Damage.Bytes(envelope.Seal(Encoding.ASCII.GetBytes(text)), chance),
                1 => envelope.Encrypt(Damage.Bytes(LZ4Ash.Pack(Encoding.ASCII.GetBytes(text)), chance)),
                _ => envelope.Seal(Damage.Text(text, chance)),
            };
            var cards = profile.GetCards().Count;
            Try(reply, () => Receive(reply));
            if (profile.GetCards().Count < cards)
                lost++;
        }

        Probe.Report("replies", count);
        Probe.Report("heap_growth_mb", (GC.GetTotalMemory(forceFullCollection: true) - heapAtStart) / 1e6);

        void Receive(byte[] reply)
        {
            transport.AddResponse(reply, quick: false, null, line => line.Lists());
            transport.HandleReceivedMessages();
        }
    }

    static (string Profile, string[] Others) SoundReplies(ServerAccess access)
    {
        using var bench = new Workbench();
        using var server = new GameServer(Workbench.Settings(bench.Folder), access, Workbench.Data);
        var client = BenchClient.Direct(access, server);
        client.CreateProfile();
        var replies =
            from command in Commands
            select Json.Write(client.SendBody(command.Name, client.Body(command.Strs, command.Ints, command.Ids)));
        return (Json.Write(client.Send("Profile")), [.. replies]);
    }

    static void DamageRequests(Random chance, Func<bool> goOn)
    {
        using var bench = new Workbench();
        var access = ServerAccess.CreateRandom();
        using var envelope = new Envelope(access);
        using var server = new GameServer(Workbench.Settings(bench.Folder), access, Workbench.Data);
        var client = BenchClient.Direct(access, server);
        client.CreateProfile();
        SoundReplies(access); // the first run of each command is its compilation, not its speed

        while (goOn())
        {
            var (name, strs, ints, ids) = Commands[chance.Next(Commands.Length)];
            var body = client.Body(strs, ints, ids);
            var forged = chance.Next(3) == 0;
            var message = forged
                ? Damage.Bytes(envelope.Encrypt(Encoding.UTF8.GetBytes(body)), chance)
                : envelope.Encrypt(Damage.Text(body, chance));
            var tagAt = int.Max(0, message.Length - Envelope.TagLength);
            Try(message, () =>
            {
                var lines = client.Open(server.Answer(name, message.AsSpan(tagAt..), message.AsSpan(..tagAt)));
                client.Follow(name, lines); // the damage may leave a sound command, or make the previous one again
            });
            Interlocked.Increment(ref requests);
        }

        Try([], () => client.Send("Profile"));
    }
}
