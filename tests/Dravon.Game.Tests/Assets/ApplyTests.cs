/*
 * Packs patch sets in a temporary folder, applies them to a small content tree and compares the
 * tree afterwards. A test adds records to the shared PatchWriter, then Run packs them, steps Apply
 * to its end and plays the downloader by reading the wanted files from disk. The constructor lays
 * down kept/old.txt as the only file, which lets AssertRefused show that a refused patch has
 * changed no file.
 */
using System.Text;
using Dravon.ContentTool;
using LibPatchApply;
using static LibPatchApply.Apply.PatchCmds;

namespace Dravon.Tests;

public sealed class ApplyTests : IDisposable
{
    /// <summary>
    /// The numbers 0 to 399 with spaces between them make 1489 bytes.
    /// </summary>
    static readonly byte[] Old = Encoding.ASCII.GetBytes(string.Join(' ', Enumerable.Range(0, 400)));
    /// <summary>
    /// The tail of Old comes first, then 13 fresh bytes, then the first 500 of Old, so a delta
    /// needs copies out of order as well as new data.
    /// </summary>
    static readonly byte[] New = [.. Old[700..], .. "something new"u8, .. Old[..500]];

    readonly TempFolder folder = new();
    /// <summary>
    /// With so small a limit the 1489 bytes of Old cannot fit into one patch file, so records run
    /// across file ends.
    /// </summary>
    readonly PatchWriter patch = new(fileBytes: 100);

    public ApplyTests() => folder.Write("root/kept/old.txt", Encoding.ASCII.GetString(Old));

    public void Dispose() => folder.Dispose();

    /// <summary>
    /// No old version is written as five dashes, and the index is padded to three digits but not
    /// cut: 0 gives 000 and 1003 stays.
    /// </summary>
    [Theory]
    [InlineData("", 0, "Tolvek/android/-----_58981/00/000.qor")]
    [InlineData("58000", 1003, "Tolvek/android/58000_58981/00/1003.qor")]
    public void Files_are_named_after_their_path_and_index(string old, int index, string name) =>
        Assert.Equal(name, Apply.MakeCdnFilename("Tolvek", "android", old, "58981", Apply.LibVersionId, index));

    [Fact]
    public void Every_kind_of_record_is_carried_out_also_across_the_ends_of_files()
    {
        folder.Write("root/gone/deep/file", "");
        folder.Write("root/gone.txt", "");
        // Later paths start from this folder until the next CngFold, so "old.txt" means
        // kept/old.txt.
        patch.Add(CngFold, "kept");
        patch.Add(PatFile, "old.txt", [.. DeltaWriter.Between(Old, New), 0x33]); // no command: skipped
        patch.Add(AddFile, "島/é.bin", Old);
        // A command without a known meaning is passed over, yet it counts among the nine.
        patch.Add((Apply.PatchCmds)9, "unknown");
        // An empty path leads back to the root, which the deletions below rely on.
        patch.Add(CngFold, "");
        patch.Add(DelFold, "gone");
        patch.Add(DelFile, "gone.txt");
        // Deleting what is not there is no error.
        patch.Add(DelFile, "never/there");
        patch.Add(AddFold, "empty");

        var end = Run("1");

        Assert.Equal((Apply.StepCmds.Done, 9, 9), (end.Cmd, end.CmdCountCur, end.CmdCountMax));
        var tree = FileTree.Read(folder["root"]);
        Assert.Equal(["kept/old.txt", "kept/島/é.bin"], tree.Keys);
        Assert.Equal([New, Old], tree.Values);
        Assert.True(Directory.Exists(folder["root/empty"]));
    }

    [Fact]
    public void A_full_install_of_nothing_empties_the_folder()
    {
        // An empty old version asks for a full install, so kept/old.txt has to go although no
        // record names it.
        Assert.Equal(Apply.StepCmds.Done, Run("").Cmd);
        Assert.Empty(Directory.GetFileSystemEntries(folder["root"]));
    }

    /// <summary>
    /// "../root2/outside" is refused although its full path begins with the same letters as the
    /// root, so comparing bare prefixes would not do. The two DelFold rows both resolve to the root
    /// itself, which must not be deleted either.
    /// </summary>
    [Theory]
    [InlineData(AddFile, "", "../outside")]
    [InlineData(AddFile, "..", "outside")]
    [InlineData(AddFile, "", "/tmp/outside")]
    [InlineData(AddFile, "", "../root2/outside")]
    [InlineData(DelFold, "", "")]
    [InlineData(DelFold, "kept", "..")]
    public void A_path_that_is_not_inside_the_content_is_refused(Apply.PatchCmds command, string current, string path)
    {
        patch.Add(CngFold, current);
        patch.Add(command, path, command == AddFile ? [1] : null);

        AssertRefused(Run("1"), "is not inside");
    }

    [Theory]
    [InlineData(0, "corrupt")] // the mark
    [InlineData(9, "incompatible")]
    [InlineData(11, "incompatible")] // the algorithm
    [InlineData(18, "corrupt")] // the hash's length
    [InlineData(25, "another hash")]
    [InlineData(50, "there are no")] // where the first copy starts
    [InlineData(-3, "too early")]
    public void A_damaged_delta_leaves_the_old_file(int at, string message)
    {
        var delta = DeltaWriter.Between(Old, New);
        // From zero up, the number is the place of the byte whose bits are all flipped. Below zero
        // only the sign matters: a copy command is added that breaks off after one more byte.
        delta = at < 0
            ? [.. delta, BinaryDelta.CopyCommand, 1]
            : [.. delta[..at], (byte)~delta[at], .. delta[(at + 1)..]];
        patch.Add(PatFile, "kept/old.txt", delta);

        AssertRefused(Run("1"), message);
    }

    [Theory]
    [InlineData("""{"NumOutputFiles":2,"NumOutputCmds":1,"MaxUnpFileLen":3}""", "Decompress -101")]
    [InlineData("""{"NumOutputFiles":2,"NumOutputCmds":1,"MaxUnpFileLen":2147483647}""", "MaxUnpFileLen")]
    [InlineData("""{"NumOutputFiles":0,"NumOutputCmds":1,"MaxUnpFileLen":99}""", "NumOutputFiles")]
    [InlineData("""{"NumOutputFiles":1,"NumOutputCmds":1,"MaxUnpFileLen":99}""", "promised")]
    [InlineData("""{"NumOutputFiles":2,"MaxUnpFileLen":99}""", "NumOutputCmds")]
    [InlineData("""{"NumOutputFiles"}""", "without a value")]
    public void A_header_that_does_not_fit_is_an_error(string header, string message)
    {
        patch.Add(DelFile, "kept/old.txt");

        AssertRefused(Run("1", header), message);
    }

    /// <summary>
    /// Apply hands the failure over in the step instead of throwing it. Single also proves that no
    /// file was added beside the old one.
    /// </summary>
    void AssertRefused(Apply.StepData end, string message)
    {
        Assert.Equal(Apply.StepCmds.Error, end.Cmd);
        Assert.Contains(message, Assert.IsType<InvalidDataException>(end.Excep).Message);
        Assert.Equal(Old, Assert.Single(FileTree.Read(folder["root"])).Value);
    }

    /// <summary>
    /// Writes the patch from oldVersion to version 2, applies it and returns the last step, Done or
    /// Error. A given header replaces the packed one.
    /// </summary>
    Apply.StepData Run(string oldVersion, string? header = null)
    {
        new PatchPacker(folder["cdn"]).Write(oldVersion, "2", patch);
        using var applier = new Apply();
        applier.Init(AssetManager.ProjectName, "android", oldVersion, "2", folder["root"]);
        // The first step names the header file. It has to be overwritten now, before the loop
        // below reads it as the first download.
        var step = applier.Step();
        if (header != null)
            File.WriteAllBytes(folder["cdn/" + step.Filename], Encoding.Unicode.GetBytes(header));

        for (; step.Cmd is not (Apply.StepCmds.Done or Apply.StepCmds.Error); step = applier.Step())
        {
            // The bytes go into the step itself, where the next call of Step finds them; the other
            // steps need nothing from the caller.
            if (step.Cmd == Apply.StepCmds.AsyncDownloadFile)
                step.Data = File.ReadAllBytes(folder["cdn/" + step.Filename]);
        }

        return step;
    }
}
