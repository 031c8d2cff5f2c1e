/*
 * Builds a Clip from XML, from nothing or on a copy of another clip. ReadFile looks other clips up
 * through Named, while GraphReader calls Read with a lookup that tries the controller's own clips
 * first. Read sets the plain values and then adds the children in their order. AddBone bakes its
 * keys against the clip's length, so the length must be set before the children are read.
 */
using System.Xml.Linq;

namespace Dravon.Engine;

/// <summary>Reads a Clip element: a .clip file, or what a controller adds to a model's clip.</summary>
static class ClipReader
{
    public static Clip ReadFile(ContentFile file)
    {
        var element = file.Xml();
        return Read(element, element.Text("source") is { } source ? Named(element, source) : null,
            name => Named(element, name));
    }

    /// <param name="source">What it begins as.</param>
    /// <param name="find">Other clips by name.</param>
    public static Clip Read(XElement element, Clip? source, Func<string, Clip> find)
    {
        element.Allow("name source length loop travel turn reference");
        // Derive copies the lists, so what is added below leaves the source clip as it was. The
        // name is not taken over.
        var clip = source == null ? new Clip() : source.Derive();
        clip.Name = element.Text("name") ?? "";
        clip.Length = element.Number("length", clip.Length);
        clip.Loop = element.Parsed("loop", text => bool.Parse(text), clip.Loop);
        clip.Travel = element.Parsed("travel", ParseVector, clip.Travel);
        clip.Turn = element.Number("turn", clip.Turn);
        if (element.Text("reference") is { } reference)
            clip.Reference = find(reference);

        // Order counts: ClipSet takes the last of several curves for one target, and a later Bone
        // replaces channels of an earlier one.
        foreach (var part in element.Elements())
        {
            if (part.Kind == "Event")
                AddEvent(part, clip);
            else if (part.Kind == "Curve")
                clip.Curves.Add(ReadCurve(part));
            else if (part.Kind == "Bone")
                AddBone(part, clip);
            else
                throw part.Fault("only Event, Curve and Bone may stand in a clip");
        }

        return clip;
    }

    public static Clip Named(XElement asking, string path) =>
        Packaged.Load<Clip>(path).Alive ?? Packaged.Find<Clip>(path).Alive
            ?? throw asking.Fault($"there is no clip \"{path}\"");

    static Vector3 ParseVector(string text) => new(NumberList.Parse(text, 3));

    static void AddEvent(XElement element, Clip clip)
    {
        element.Allow("at call text number");
        // Text wins over a number. "3" arrives as an int, "2.5" as what Number reads, and with
        // neither the argument is null.
        var argument = element.Text("text") ?? element.Parsed<object?>(
            "number", text => int.TryParse(text, out var whole) ? whole : (object)element.Number("number"), null);
        var added = new ClipEvent(Maths.Clamp01(element.Number("at")), element.Required("call"), argument);
        // Keeps the list sorted, with equal times in file order: beside events at 0.2 and 0.5,
        // another at 0.5 goes to index 2, while one at 0.1 finds -1 and goes to index 0.
        clip.Events.Insert(clip.Events.FindLastIndex(other => other.At <= added.At) + 1, added);
    }

    static ValueCurve ReadCurve(XElement element)
    {
        element.Allow("parameter object component member keys");
        var keys = element.Parsed<KeyCurve?>("keys", KeyCurve.Parse, null)
            ?? throw element.Fault("\"keys\" is missing");
        // A target without a component means a controller parameter, so the other attributes are
        // not looked at.
        if (element.Text("parameter") is { } parameter)
            return new(new(parameter), keys);

        var type = element.Text("component") is { } name and not "Transform"
            ? TypeTable.Find(name) ?? throw element.Fault($"there is no component {name}")
            : typeof(Transform);
        var member = element.Required("member");
        if (MemberTable.Path(type, member) is not { CanWrite: true } accessor
            || (accessor.Type != typeof(float) && accessor.Type != typeof(bool)))
        {
            throw element.Fault($"{type.Name} has no number or switch \"{member}\"");
        }

        return new(new(member, type, element.Text("object") ?? ""), keys);
    }

    static void AddBone(XElement element, Clip clip)
    {
        element.Allow("name position rotation scale");
        var name = element.Required("name");
        // Starts from the track the clip already has, so channels that the element leaves out
        // stay. The changed copy takes the old one's place, at the end of the list.
        var track = (name == Clip.RootBone ? clip.Root : clip.Bones.Find(track => track.Bone == name)) ?? new(name);
        clip.Bones.Remove(track);
        if (Keys("position") is { } position)
            track = track with { Positions = BoneTrack.Bake(clip.Length, position) };
        // The angles are interpolated first and made a rotation afterwards, so "0:0,0,0 1:0,360,0"
        // is a full turn and stands at 180 degrees halfway.
        if (Keys("rotation") is { } angles)
            track = track with { Rotations = BoneTrack.Bake(clip.Length, share => Quaternion.Euler(angles(share))) };
        if (Keys("scale") is { } scale)
            track = track with { Scales = BoneTrack.Bake(clip.Length, scale) };

        if (name == Clip.RootBone)
            clip.Root = track;
        else
            clip.Bones.Add(track);

        Func<float, Vector3>? Keys(string channel) => element.Parsed<Func<float, Vector3>?>(channel, ParseKeys, null);
    }

    // "0:0,0,0 0.5:20,0,0", or one value for the whole clip. Straight lines between the keys.
    static Func<float, Vector3> ParseKeys(string text)
    {
        // A lone "1,2,3" becomes "0:1,2,3", a single key, and the second call finds the colon.
        if (!text.Contains(':'))
            return ParseKeys($"0:{string.Join(',', NumberList.Parse(text, 3))}");

        var keys = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)
            .Select(key => NumberList.Parse(key.Replace(':', ','), 4))
            .ToList();
        // One curve for each axis: "0:0,0,0 0.5:20,0,0" gives the first axis "0:0 0.5:20".
        var axes = Enumerable.Range(1, 3)
            .Select(axis => KeyCurve.Parse(string.Join(' ', keys.Select(key => $"{key[0]}:{key[axis]}"))))
            .ToArray();
        return share => new(axes[0].At(share), axes[1].At(share), axes[2].At(share));
    }
}
