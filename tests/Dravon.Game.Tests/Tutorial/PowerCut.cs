namespace Dravon.Game.Tests;

/// <summary>Ends a game without warning: of all that follows the cut, its closing too, nothing reaches the disk.</summary>
[StepOrder(int.MaxValue)]
sealed class PowerCut : MonoSingletonAuto<PowerCut>
{
    PlayedGame game = null!;
    Func<int> watched = null!;
    Dictionary<string, byte[]>? files;

    public bool HasCome => files != null;

    /// <summary>What was watched, as it stood at the cut.</summary>
    public int Reading { get; private set; }

    string[] FilesOnDisk => Directory.GetFiles(game.Folder.Path, "*", SearchOption.AllDirectories);

    /// <summary>The cut comes in the step in which that number changes.</summary>
    public static PowerCut When(PlayedGame game, Func<int> watched)
    {
        (Instance.game, Instance.watched, Instance.Reading) = (game, watched, watched());
        return Instance;
    }

    /// <summary>Starts again from the files as the cut has left them.</summary>
    public void Restart() => game.Restart(meanwhile: () =>
    {
        Array.ForEach(FilesOnDisk, File.Delete);
        foreach (var (file, bytes) in files!)
            File.WriteAllBytes(file, bytes);
    });

    protected override void OnStep()
    {
        if (HasCome || watched() == Reading)
            return;

        Reading = watched();
        files = FilesOnDisk.ToDictionary(file => file, file => new FileInfo(file).Length == 0 ? [] : Read(file));
    }

    static byte[] Read(string file)
    {
        using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        using var copy = new MemoryStream();
        stream.CopyTo(copy);
        return copy.ToArray();
    }
}
