using System.Xml.Linq;

namespace Dravon.Engine;

/// <summary>What is heard when the game posts a name.</summary>
sealed class SoundEvent
{
    const int UsualLimit = 6;

    readonly string[] paths;
    readonly bool[] loops;
    readonly Sound?[] sounds;
    int last = -1;

    /// <param name="folder">Of the file, with its closing slash.</param>
    public SoundEvent(XElement element, string folder)
    {
        element.Allow("name group sounds pick volume pitch vary loop limit fade fadeIn range resume");
        Name = element.Required("name");
        GroupName = element.Text("group");
        Pick = element.Parsed("pick", text => Enum.Parse<Picking>(text, ignoreCase: true), Picking.Random);
        (Volume, Pitch, Vary) = (element.Number("volume", 1), element.Number("pitch", 1), element.Number("vary"));
        (Fade, FadeIn, Range) = (element.Number("fade"), element.Number("fadeIn"), element.Number("range"));
        Resumes = element.Flag("resume");
        Limit = Math.Max(1, (int)element.Number("limit", UsualLimit));

        var written = element.Words("sounds");
        if (written.Length == 0)
            throw element.Fault("it names no sounds");

        var loop = element.Flag("loop");
        paths = [.. written.Select(name => Join(folder, name.TrimEnd('*')))];
        loops = [.. written.Select((name, i) =>
            name.EndsWith('*') || (loop && (Pick != Picking.Sequence || i == written.Length - 1)))];
        sounds = new Sound?[written.Length];
        Curves = [.. element.Elements("Curve").Select(curve => new Curve(
            curve.Required("parameter"),
            curve.Parsed<KeyCurve?>("volume", KeyCurve.Parse, null),
            curve.Parsed<KeyCurve?>("pitch", KeyCurve.Parse, null)))];
    }

    public enum Picking
    {
        /// <summary>Any but the one before.</summary>
        Random,
        Next,
        All,
        Sequence,
    }

    public string Name { get; }

    public string? GroupName { get; }

    public Picking Pick { get; }

    public float Volume { get; }

    public float Pitch { get; }

    /// <summary>The share by which the pitch may differ from one play to the next.</summary>
    public float Vary { get; }

    public float Fade { get; }

    public float FadeIn { get; }

    /// <summary>Metres from the listener at which it is no longer heard; 0 for a sound without a place.</summary>
    public float Range { get; }

    public int Limit { get; }

    /// <summary>A play goes on where the one before was stopped.</summary>
    public bool Resumes { get; }

    /// <summary>Where its next play begins, in seconds, if it resumes.</summary>
    public float LeftAt { get; set; }

    public Curve[] Curves { get; }

    public IReadOnlyList<string> Paths => paths;

    public int Count => paths.Length;

    /// <summary>What the game has set for all its plays.</summary>
    public SoundControls Controls { get; } = new();

    /// <summary>The sound for the next play.</summary>
    public int Choose(Func<int, int> below)
    {
        var step = Pick == Picking.Next || Count == 1 ? 1 : 1 + below(last < 0 ? Count : Count - 1);
        return last = (last + step) % Count;
    }

    public void Rewind() => (last, LeftAt) = (-1, 0);

    public void Append(int index, Voice voice)
    {
        if (sounds[index].Alive is { } sound)
            voice.Append(sound, loops[index]);
    }

    /// <summary>Reads the files, which must not happen under the mixer's gate.</summary>
    public void Load()
    {
        for (var i = 0; i < paths.Length; i++)
        {
            if (sounds[i] == null && (sounds[i] = Packaged.Load<Sound>(paths[i])) == null)
                Audio.WarnOnce(paths[i], "The sound file is missing");
        }
    }

    static string Join(string folder, string name)
    {
        var steps = new List<string>();
        foreach (var step in (folder + name).Split('/'))
        {
            if (step == ".." && steps.Count > 0)
                steps.RemoveAt(steps.Count - 1);
            else
                steps.Add(step);
        }

        return string.Join('/', steps);
    }

    /// <summary>Factors on volume and pitch by the value of a parameter.</summary>
    public sealed record Curve(string Parameter, KeyCurve? Volume, KeyCurve? Pitch);
}
