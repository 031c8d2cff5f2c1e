using LibPatchApply;

namespace Dravon;

/// <summary>What a patch's header says of its size; -1 until it has been read.</summary>
public static class PatchHelper
{
    /// <summary>The header counts as one.</summary>
    public static int NumPatchFiles(Apply pa) => pa.Options.GetValueOrDefault(Apply.NumOutputFiles, -1);

    public static int TotalDownloadSize(Apply pa) => pa.Options.GetValueOrDefault(Apply.TotalOutputFileLen, -1);
}
