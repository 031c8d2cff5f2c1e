using System.Runtime.CompilerServices;
using System.Text;
using Dravon.ContentTool;
using Dravon.Desktop;
using LibPatchApply;

namespace Dravon.Bench;

static partial class DamageBench
{
    /// <summary>Larger files are taken the more rarely, or the run would read little else.</summary>
    const int UsualFileBytes = 2000;

    static partial void DamageFiles(Random chance, Func<bool> goOn)
    {
        using var bench = new Workbench();
        var scratch = Directory.CreateDirectory(Path.Combine(bench.Folder, "scratch")).FullName;
        var small = new SmallContent(bench.Folder, bundles: 2);
        GameTypes.Register();
        using var loop = GameLoop.Headless(new() { Content = [Workbench.Content, scratch], DataFolder = bench.Folder });
        using var server = new HomeServer(HomeServer.SettingsFor(bench.Folder, Workbench.Content), Workbench.Data);
        Sample[][] kinds = [[.. DataFiles(loop)], [.. Trees(scratch)], [.. Patches(small, bench.Folder + "/patched")]];

        // The first reading of each is its compilation, and loads what it refers to.
        foreach (var sample in kinds.SelectMany(kind => kind))
            sample.Read(sample.Sound);

        var count = 0;
        while (goOn())
        {
            var kind = kinds[chance.Next(kinds.Length)];
            var sample = kind[chance.Next(kind.Length)];
            if (chance.Next(sample.Sound.Length) > UsualFileBytes)
                continue;

            var damaged = sample.Spoil(sample.Sound, chance);
            Try(damaged, () => sample.Read(damaged));
            count++;
        }

        Probe.Report("files", count);
    }

    /// <summary>A loader may throw, which fails the boot. The cards that were known must then still be.</summary>
    static IEnumerable<Sample> DataFiles(LoopSession loop)
    {
        var (profile, transport) = (ProfileManager.Instance, ServerDataManager.Instance);
        profile.SetBootFileGroups(["Boot1", "Boot2"]);
        transport.Run(profile.WaitForInit());
        loop.StepUntil(() => profile.CurrentLogInStatus == ProfileManager.LogInStatus.Ended);
        var groups = profile.AllServerFileGroups().Select(profile.GetServerFileGroup);
        foreach (var action in groups.SelectMany(group => ActionsOf(group)))
            action.FuncLoad();

        return QueueOf(transport).Select(file => new Sample(
            File.ReadAllBytes(Path.Combine(Workbench.Content, "server", file.FileName)),
            (sound, chance) => Damage.Text(Encoding.UTF8.GetString(sound), chance),
            bytes => Load(file, bytes)));

        static void Load(ServerDataManager.ServerDataFile file, byte[] bytes)
        {
            var (cards, tunables) = (CardDefinitionManager.Instance.Catalog, MetaConstsManager.MetaConsts);
            try
            {
                file.Del!(Encoding.UTF8.GetString(bytes));
            }
            catch (Exception)
            {
                if (cards != CardDefinitionManager.Instance.Catalog || tunables != MetaConstsManager.MetaConsts)
                    lost++;
            }
        }
    }

    static IEnumerable<Sample> Trees(string scratch) =>
        from path in Packaged.List(extension: ".scene").Concat(Packaged.List(extension: ".prefab"))
        let name = "Damaged" + Path.GetExtension(path)
        select new Sample(Packaged.ReadBytes(path)!, SpoilXml, bytes =>
        {
            File.WriteAllBytes(Path.Combine(scratch, name), bytes);
            var read = name.EndsWith(".scene", StringComparison.Ordinal)
                ? Scene.ReadRoots(name)
                : [Packaged.Load<SceneObject>(name)!];
            Array.ForEach(read ?? [], EngineObject.DestroyNow);
        });

    static byte[] SpoilXml(byte[] sound, Random chance)
    {
        string[] values = ["", "-1", "NaN", "1e40", "2147483647", "0,0", "*", ".", "Damaged.prefab"];
        var pieces = Encoding.UTF8.GetString(sound).Split('"');
        if (pieces.Length < 3 || chance.Next(2) == 0)
            return Damage.Bytes(sound, chance);

        pieces[chance.Next(pieces.Length / 2) * 2 + 1] = values[chance.Next(values.Length)];
        return Encoding.UTF8.GetBytes(string.Join('"', pieces));
    }

    /// <summary>The delta's header, its packed data file, and the records inside that.</summary>
    static IEnumerable<Sample> Patches(SmallContent small, string root)
    {
        var folder = $"{small.NewPatches}/{AssetManager.ProjectName}/android/{small.OldVersion}_{small.NewVersion}/00";
        var (header, packed) = (File.ReadAllBytes(folder + "/000.qor"), File.ReadAllBytes(folder + "/001.qor"));
        var unpacked = Apply.Unpack(packed, int.MaxValue);
        return
        [
            new(header, Damage.Bytes, bytes => Patch(bytes, step => step.Data = packed)),
            new(packed, Damage.Bytes, bytes => Patch(header, step => step.Data = bytes)),
            new(unpacked.Bytes, Damage.Bytes, bytes =>
                Patch(header, step => step.Unpacked = unpacked with { Bytes = bytes })),
        ];

        void Patch(byte[] headerFile, Action<Apply.StepData> supply)
        {
            using var applier = new Apply();
            applier.Init(AssetManager.ProjectName, "android", "", small.NewVersion, root);
            FileTree.Write(small.Trees[small.OldVersion], root);
            var step = applier.Step();
            step.Data = headerFile;
            while (applier.Step().Cmd is not (Apply.StepCmds.Done or Apply.StepCmds.Error))
            {
                if (step.Cmd == Apply.StepCmds.AsyncDownloadFile)
                    supply(step);
            }
        }
    }

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "dataFileQueue")]
    static extern ref Queue<ServerDataManager.ServerDataFile> QueueOf(ServerDataManager transport);

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "fileActions")]
    static extern ref ProfileManager.BootAction[] ActionsOf(ProfileManager.ServerFileGroup group);

    sealed record Sample(byte[] Sound, Func<byte[], Random, byte[]> Spoil, Action<byte[]> Read);
}
