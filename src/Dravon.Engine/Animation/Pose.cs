namespace Dravon.Engine;

/// <summary>All bones and values of a clip set. It is made by clearing it and adding shares that sum to 1.</summary>
sealed class Pose(ClipSet set)
{
    public BonePose[] Bones { get; } = new BonePose[set.Bones.Length];

    public float[] Values { get; } = new float[set.Values.Length];

    public void Clear()
    {
        Array.Clear(Bones);
        Array.Clear(Values);
    }

    public void CopyFrom(Pose other)
    {
        other.Bones.CopyTo(Bones.AsSpan());
        other.Values.CopyTo(Values.AsSpan());
    }

    public void Add(Pose other, float weight)
    {
        for (var i = 0; i < Bones.Length; i++)
            Bones[i].Add(other.Bones[i], weight);
        for (var i = 0; i < Values.Length; i++)
            Values[i] += other.Values[i] * weight;
    }

    /// <param name="otherwise">Stands in for what the clip does not have.</param>
    public void Add(Clip clip, float share, float weight, Pose otherwise)
    {
        var (tracks, curves) = set[clip];
        var (bones, others) = (Bones, otherwise.Bones);
        for (var i = 0; i < bones.Length; i++)
        {
            var bone = others[i];
            tracks[i]?.Sample(share, ref bone);
            bones[i].Add(bone, weight);
        }

        for (var i = 0; i < Values.Length; i++)
            Values[i] += (curves[i]?.At(share) ?? otherwise.Values[i]) * weight;
    }

    /// <summary>Ends the summing.</summary>
    public void Normalise()
    {
        foreach (ref var bone in Bones.AsSpan())
            bone.Rotation = bone.Rotation.Normalized;
    }

    /// <summary>Moves towards another pose.</summary>
    /// <param name="mask">The bones that do; null for all.</param>
    public void Override(Pose other, float weight, bool[]? mask)
    {
        for (var i = 0; i < Bones.Length; i++)
        {
            if (mask?[i] == false)
                continue;

            var sum = default(BonePose);
            sum.Add(Bones[i], 1 - weight);
            sum.Add(other.Bones[i], weight);
            Bones[i] = sum with { Rotation = sum.Rotation.Normalized };
        }

        for (var i = 0; i < Values.Length; i++)
            Values[i] += (other.Values[i] - Values[i]) * weight;
    }

    /// <summary>Changes by as much as one pose differs from another.</summary>
    public void AddDifference(Pose from, Pose to, float weight, bool[]? mask)
    {
        for (var i = 0; i < Bones.Length; i++)
        {
            if (mask?[i] == false)
                continue;

            var (start, end) = (from.Bones[i], to.Bones[i]);
            var turn = Quaternion.Conjugate(start.Rotation) * end.Rotation;
            Bones[i].Rotation *= Quaternion.Lerp(Quaternion.Identity, turn, weight);
            Bones[i].Position += (end.Position - start.Position) * weight;
            Bones[i].Scale += (end.Scale - start.Scale) * weight;
        }

        for (var i = 0; i < Values.Length; i++)
            Values[i] += (to.Values[i] - from.Values[i]) * weight;
    }
}
