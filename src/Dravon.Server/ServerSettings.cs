namespace Dravon.Server;

/// <summary>Where a server keeps and finds its files, and how it behaves.</summary>
/// <param name="DataFolder">For the profiles and the keys of this installation.</param>
/// <param name="ContentFolder">The game's content; the server's own files lie in its folder "server".</param>
public sealed record ServerSettings(string DataFolder, string ContentFolder)
{
    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <summary>The patch set that the content tool has built. Without one, clients keep what they have.</summary>
    public string? PatchFolder { get; init; }

    /// <summary>Whose bans count. Nobody's, unless the program is told the markers.</summary>
    public StaffRule Staff { get; init; }

    /// <summary>Serves the commands whose names begin with "Debug", which give things away.</summary>
    public bool DebugCommands { get; init; }

    internal string ProfilesFile => Path.Combine(DataFolder, "profiles.db");
}
