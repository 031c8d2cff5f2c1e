namespace Dravon.Tests;

/// <summary>Hands the server's data files to their loaders straight from the folder, without a server.</summary>
static class LocalData
{
    /// <param name="groups">The boot's file groups; without any, all of them.</param>
    public static void Load(params string[] groups)
    {
        var (profile, transport) = (ProfileManager.Instance, ServerDataManager.Instance);
        foreach (var group in groups.Length > 0 ? groups : [.. profile.AllServerFileGroups()])
        {
            profile.GetServerFileGroup(group).QueueFiles();
            foreach (var file in transport.DataFileQueue)
                file.Del?.Invoke(File.ReadAllText(Path.Combine(Repository.Content, "server", file.FileName)));
            transport.ClearRequestedDataFiles();
        }

        // Until a profile has chosen among their alternatives, such tunables read 0.
        MetaConstsManager.ConcreteABTests();
    }
}
