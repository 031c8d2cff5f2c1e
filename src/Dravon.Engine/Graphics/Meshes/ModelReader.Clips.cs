using System.Runtime.CompilerServices;
using System.Text.Json;

namespace Dravon.Engine;

sealed partial class ModelReader
{
    /// <summary>
    /// The cosine of half of 45 degrees. Between keys that are closer, a straight way looks like the round one.
    /// </summary>
    const float WidestStraightTurn = 0.924f;

    // A file stays loaded only while all its parts are in use, and nothing in a template refers to its clips.
    static readonly ConditionalWeakTable<SceneObject, Clip[]> ClipsOfTemplate = [];

    Clip[] clips = [];

    /// <returns>The first and the last value hold on before and after their times.</returns>
    static T At<T>(float[] times, T[] values, float time, Func<T, T, float, T> between)
    {
        var next = Array.BinarySearch(times, time);
        if (next >= 0)
            return values[next];

        next = ~next;
        if (next == 0 || next == times.Length)
            return values[Math.Max(next - 1, 0)];

        var share = (time - times[next - 1]) / (times[next] - times[next - 1]);
        return between(values[next - 1], values[next], share);
    }

    /// <summary>Whether the keys are samples as they stand, and need no baking.</summary>
    static bool LieEvenly<T>(float[] times, T[] keys, float seconds)
    {
        if (keys.Length != times.Length)
            return false;

        for (var i = 0; i < times.Length; i++)
        {
            if (MathF.Abs(times[i] - seconds * i / Math.Max(times.Length - 1, 1)) > seconds * 1e-3f)
                return false;
        }

        return true;
    }

    static bool TurnsAreNarrow(Quaternion[] keys)
    {
        for (var i = 1; i < keys.Length; i++)
        {
            if (MathF.Abs(Quaternion.Dot(keys[i - 1], keys[i])) < WidestStraightTurn)
                return false;
        }

        return true;
    }

    Clip ReadClip(GlbFile model, JsonElement source, int index)
    {
        var samplers = source.List("samplers");
        var times = Array.ConvertAll(samplers, sampler => model.Read<float>(sampler.GetProperty("input").GetInt32()));
        var clip = new Clip { Name = source.Text("name") ?? $"Clip{index}", Length = times.Max(keys => keys[^1]) };
        var byNode = source.List("channels").GroupBy(channel => channel.GetProperty("target").Number("node"));
        foreach (var channels in byNode)
        {
            if (channels.Key is not { } node)
                continue;

            var track = new BoneTrack(NameOf(nodes[node], node));
            foreach (var channel in channels)
            {
                var sampler = channel.GetProperty("sampler").GetInt32();
                track = AddChannel(
                    model, track, channel.GetProperty("target").Text("path"), PlaceOf(nodes[node]), times[sampler],
                    samplers[sampler], clip.Length);
            }

            if (track.Bone != Clip.RootBone)
            {
                clip.Bones.Add(track);
            }
            else if (track.Positions?.Length > 1 || track.Rotations?.Length > 1)
            {
                var fromRest = Quaternion.Conjugate(Turn(PlaceOf(nodes[node]).Rotation));
                clip.Root = track with { Rotations = track.Rotations?.Select(turn => turn * fromRest).ToArray() };
            }
        }

        return clip;
    }

    // A bone that keeps its place and size is left to the figure's own, so that one clip fits all builds.
    static BoneTrack AddChannel(
        GlbFile model, BoneTrack track, string? path, (Vector3 Position, Quaternion Rotation, Vector3 Scale) rest,
        float[] times, JsonElement sampler, float seconds)
    {
        var output = sampler.GetProperty("output").GetInt32();
        if (sampler.Text("interpolation") is not (null or "LINEAR"))
            throw new InvalidDataException("a movement between two keys must be linear");

        return path switch
        {
            "rotation" => track with { Rotations = BakeTurns(model.Read<Quaternion>(output)) },
            "translation" => track with { Positions = Bake(model.Read<Vector3>(output), rest.Position, Turn) },
            "scale" => track with { Scales = Bake(model.Read<Vector3>(output), rest.Scale, scale => scale) },
            _ => track,
        };

        Quaternion[] BakeTurns(Quaternion[] keys) => LieEvenly(times, keys, seconds) && TurnsAreNarrow(keys)
            ? BoneTrack.Sampled(Array.ConvertAll(keys, key => Turn(key).Normalized))
            : BoneTrack.Bake(seconds, share => Turn(At(times, keys, share * seconds, Quaternion.Slerp)));

        Vector3[]? Bake(Vector3[] keys, Vector3 atRest, Converter<Vector3, Vector3> ours) =>
            Array.TrueForAll(keys, key => key.Near(atRest, 1e-4f)) ? null
            : LieEvenly(times, keys, seconds) ? BoneTrack.Sampled(Array.ConvertAll(keys, ours))
            : BoneTrack.Bake(seconds, share => ours(At(times, keys, share * seconds, Vector3.Lerp)));
    }

    /// <summary>A figure has dozens, so all cores share the work.</summary>
    Clip[] ReadClips(GlbFile model)
    {
        var sources = model.Description.List("animations");
        var clips = new Clip[sources.Length];
        Parallel.For(0, clips.Length, i => clips[i] = ReadClip(model, sources[i], i));
        return clips;
    }
}
