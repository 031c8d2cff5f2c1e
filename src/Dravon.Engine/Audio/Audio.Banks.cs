namespace Dravon.Engine;

public static partial class Audio
{
    /// <summary>Every .sounds file below it is loaded when the first name is asked for.</summary>
    const string OwnFolder = "app/sounds/";

    static readonly List<(string Path, SoundBank Bank)> Banks = [];
    static readonly Dictionary<string, SoundEvent> Events = [];
    static readonly Dictionary<string, AudioGroup> Groups = [];
    static readonly HashSet<string> WarnedOf = [];
    static bool ownLoaded;

    /// <summary>There are events to post, whether or not there is a device to play them.</summary>
    public static bool Ready
    {
        get
        {
            if (!ownLoaded)
            {
                ownLoaded = true;
                foreach (var file in Packaged.List(OwnFolder, ".sounds"))
                    Add(file, file);
            }

            return Banks.Count > 0;
        }
    }

    /// <summary>A group may be set before any file has declared it.</summary>
    public static AudioGroup Group(string name) =>
        Groups.TryGetValue(name, out var group) ? group : Groups[name] = new AudioGroup(name);

    /// <summary>Adds the events of a .sounds file, which win over older ones of the same names.</summary>
    /// <param name="under">With "_" and the asset, the path to unload it by.</param>
    public static void Load(string asset, string under)
    {
        _ = Ready;
        Unload($"{under}_{asset}");
        Add($"{under}_{asset}", asset);
    }

    /// <summary>Takes those events away again and stops their sounds.</summary>
    public static void Unload(string path)
    {
        var at = Banks.FindIndex(loaded => loaded.Path == path);
        if (at < 0)
            return;

        var gone = Banks[at].Bank;
        Banks.RemoveAt(at);
        Events.Clear();
        foreach (var (_, bank) in Banks)
            Declare(bank);
        foreach (var play in Plays)
        {
            if (gone.Events.Contains(play.Event) && Events.GetValueOrDefault(play.Event.Name) != play.Event)
                play.Stop(play.Event.Fade);
        }
    }

    internal static void WarnOnce(string name, string problem)
    {
        if (WarnedOf.Add(name))
            Log.Warn($"{problem}: {name}");
    }

    static void Add(string path, string asset)
    {
        var bank = Packaged.Load<SoundBank>(asset).Alive ?? Packaged.Find<SoundBank>(asset);
        if (bank == null)
        {
            WarnOnce(asset, "There is no such file of sound events");
            return;
        }

        Banks.Add((path, bank));
        Declare(bank);
    }

    static void Declare(SoundBank bank)
    {
        foreach (var (name, parentName, level) in bank.Groups)
        {
            var (group, parent) = (Group(name), parentName == null ? null : Group(parentName));
            if (group.Holds(parent))
                WarnOnce(name, "A sound group cannot lie below itself");
            else
                (group.Parent, group.Level) = (parent, level);
        }

        foreach (var sound in bank.Events)
            Events[sound.Name] = sound;
    }

    static void ForgetBanks()
    {
        Banks.Clear();
        Events.Clear();
        Groups.Clear();
        WarnedOf.Clear();
        ownLoaded = false;
    }
}
