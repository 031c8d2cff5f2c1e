using System.Buffers.Binary;
using System.Diagnostics;
using System.Text;

namespace LibPatchApply;

public sealed partial class Apply
{
    string curDir = "", cmdFilename = "";
    int cmdDataNeeded;
    Stream? cmdStream; // takes a record's data: the file that is added, or the delta that is gathered

    public enum PatchCmds : byte
    {
        DelFile,
        DelFold,
        PatFile,
        AddFold,
        AddFile,
        CngFold,
    }

    void ProcessRecord()
    {
        var command = (PatchCmds)Take(1)[0];
        var path = Encoding.Unicode.GetString(Take(BinaryPrimitives.ReadUInt16LittleEndian(Take(sizeof(ushort)))));
        stepData.FileCmdCountCur++;
        stepData.CmdCountCur++;
        switch (command)
        {
            case PatchCmds.CngFold:
                curDir = path;
                break;
            case PatchCmds.DelFile when File.Exists(Resolve(path)):
                File.Delete(Resolve(path));
                break;
            case PatchCmds.DelFold when Directory.Exists(Resolve(path)):
                Directory.Delete(Resolve(path), recursive: true);
                break;
            case PatchCmds.AddFold:
                Directory.CreateDirectory(Resolve(path, rootAllowed: true));
                break;
            case PatchCmds.PatFile:
                BeginData(path);
                (cmdStream, stepState) = (new MemoryStream(), StepStates.PatFile2);
                break;
            case PatchCmds.AddFile:
                BeginData(path);
                Directory.CreateDirectory(Path.GetDirectoryName(cmdFilename)!);
                (cmdStream, stepState) = (Create(cmdFilename), StepStates.AddFile2);
                break;
        }
    }

    // Without a buffer, so that closing it has nothing left to write and cannot fail.
    static FileStream Create(string file) =>
        new(file, FileMode.Create, FileAccess.Write, FileShare.Read, bufferSize: 0);

    ReadOnlySpan<byte> Take(int count)
    {
        if (count > unpBuf.Length - unpBufPos)
            throw new InvalidDataException("A record is cut off.");

        unpBufPos += count;
        return unpBuf.AsSpan(unpBufPos - count, count);
    }

    string Resolve(string path, bool rootAllowed = false)
    {
        var root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(localRootPath));
        var full = Path.TrimEndingDirectorySeparator(Path.GetFullPath(Path.Combine(root, curDir, path)));
        var inside = full.StartsWith(root + Path.DirectorySeparatorChar, StringComparison.Ordinal)
            || (rootAllowed && full == root);
        return inside && !Path.IsPathRooted(curDir) && !Path.IsPathRooted(path)
            ? full
            : throw new InvalidDataException($"\"{path}\" is not inside the content folder.");
    }

    void BeginData(string path)
    {
        cmdFilename = Resolve(path);
        cmdDataNeeded = BinaryPrimitives.ReadInt32LittleEndian(Take(sizeof(int)));
        if (cmdDataNeeded < 0)
            throw new InvalidDataException($"\"{path}\" has a negative length.");
    }

    void TakeRecordData(StepStates then)
    {
        var here = Take(Math.Min(cmdDataNeeded, unpBuf.Length - unpBufPos));
        cmdStream!.Write(here);
        cmdDataNeeded -= here.Length;
        if (cmdDataNeeded == 0)
            stepState = then;
        else
            AsyncDownloadFile(stepState, unpack: true);
    }

    void ApplyPatch(Stream deltaFileData, string filename)
    {
        var start = Stopwatch.GetTimestamp();
        var temporary = Path.Combine(localRootPath, TempFilename);
        using var old = File.OpenRead(filename);
        try
        {
            deltaFileData.Position = 0;
            using (var result = Create(temporary))
                BinaryDelta.Apply(deltaFileData, old, result);
            old.Close();
            SafeFile.Replace(filename, temporary);
        }
        finally
        {
            File.Delete(temporary);
            stepData.PatTime += Stopwatch.GetElapsedTime(start);
        }
    }

    void CloseCmdStream()
    {
        cmdStream?.Dispose();
        cmdStream = null;
    }
}
