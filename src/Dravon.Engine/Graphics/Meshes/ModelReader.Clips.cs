using System.Runtime.CompilerServices;
using SharpGLTF.Schema2;

namespace Dravon.Engine;

sealed partial class ModelReader
{
    // A file stays loaded only while all its parts are in use, and nothing in a template refers to its clips.
    static readonly ConditionalWeakTable<SceneObject, Clip[]> ClipsOfTemplate = [];

    static Clip ReadClip(Animation source)
    {
        var clip = new Clip { Name = source.Name ?? $"Clip{source.LogicalIndex}", Length = source.Duration };
        var ofNodes = source.Channels.Where(channel => channel.TargetNode != null);
        foreach (var channels in ofNodes.GroupBy(channel => channel.TargetNode))
        {
            var track = ReadTrack(channels.Key, channels, clip.Length);
            if (track.Bone != Clip.RootBone)
            {
                clip.Bones.Add(track);
            }
            else if (track.Positions?.Length > 1 || track.Rotations?.Length > 1)
            {
                var fromRest = Quaternion.Conjugate(Turn(channels.Key.LocalTransform.GetDecomposed().Rotation));
                clip.Root = track with { Rotations = track.Rotations?.Select(turn => turn * fromRest).ToArray() };
            }
        }

        return clip;
    }

    // A bone that keeps its place and size is left to the figure's own, so that one clip fits all builds.
    static BoneTrack ReadTrack(Node node, IEnumerable<AnimationChannel> channels, float seconds)
    {
        var rest = node.LocalTransform.GetDecomposed();
        var track = new BoneTrack(node.Name ?? $"Node{node.LogicalIndex}");
        foreach (var channel in channels)
        {
            if (channel.TargetNodePath == PropertyPath.rotation)
            {
                var curve = channel.GetRotationSampler().CreateCurveSampler(true);
                var rotations = BoneTrack.Bake(seconds, share => Turn(curve.GetPoint(share * seconds)));
                track = track with { Rotations = rotations };
            }
            else if (channel.TargetNodePath == PropertyPath.translation)
            {
                track = track with { Positions = Bake(channel.GetTranslationSampler(), rest.Translation, Turn) };
            }
            else if (channel.TargetNodePath == PropertyPath.scale)
            {
                track = track with { Scales = Bake(channel.GetScaleSampler(), rest.Scale, scale => scale) };
            }
        }

        return track;

        Vector3[]? Bake(IAnimationSampler<Vector3> sampler, Vector3 atRest, Func<Vector3, Vector3> ours)
        {
            if (sampler.InterpolationMode != AnimationInterpolationMode.CUBICSPLINE
                && sampler.GetLinearKeys().All(key => key.Value.Near(atRest, 1e-4f)))
            {
                return null;
            }

            var curve = sampler.CreateCurveSampler(true);
            return BoneTrack.Bake(seconds, share => ours(curve.GetPoint(share * seconds)));
        }
    }

    void AddClips(ModelRoot model, SceneObject template)
    {
        Clip[] clips = [.. model.LogicalAnimations.Select(ReadClip)];
        file.Parts.AddRange(clips);
        ClipsOfTemplate.Add(template, clips);
    }
}
