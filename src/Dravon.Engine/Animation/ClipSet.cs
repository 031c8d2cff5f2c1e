namespace Dravon.Engine;

/// <summary>Numbers all bones and values that some clips move, so that their poses are plain arrays.</summary>
sealed class ClipSet
{
    readonly Dictionary<Clip, Entry> entries = [];

    /// <param name="alsoTurned">Bones whose rotation is written every step even if no clip has them.</param>
    public ClipSet(IEnumerable<Clip> clips, IEnumerable<string> alsoTurned)
    {
        List<Clip> all = [.. clips.Distinct()];
        var tracks = all.SelectMany(clip => clip.Bones)
            .Concat(alsoTurned.Select(bone => new BoneTrack(bone, Rotations: [])));
        Bones = [.. tracks.GroupBy(track => track.Bone).Select(same => new Bone(
            same.Key,
            same.Any(track => track.Positions != null),
            same.Any(track => track.Rotations != null),
            same.Any(track => track.Scales != null)))];
        Values = [.. all.SelectMany(clip => clip.Curves).Select(curve => curve.Target).Distinct()];

        foreach (var clip in all)
        {
            entries[clip] = new Entry(
                [.. Bones.Select(bone => clip.Bones.Find(track => track.Bone == bone.Name))],
                [.. Values.Select(target => clip.Curves.FindLast(curve => curve.Target == target)?.Keys)]);
        }
    }

    public Bone[] Bones { get; }

    public ValueTarget[] Values { get; }

    public Entry this[Clip clip] => entries[clip];

    /// <summary>A name, and the channels that some clip has for it.</summary>
    public readonly record struct Bone(string Name, bool Moves, bool Turns, bool Scales);

    /// <summary>One clip's tracks and curves by the set's numbers.</summary>
    public sealed record Entry(BoneTrack?[] Tracks, KeyCurve?[] Curves);
}
