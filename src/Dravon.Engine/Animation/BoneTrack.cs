namespace Dravon.Engine;

/// <summary>
/// One bone's movement as evenly spaced samples, so that no key has to be searched. A missing channel is not posed.
/// </summary>
sealed record BoneTrack(string Bone, Vector3[]? Positions = null, Quaternion[]? Rotations = null,
    Vector3[]? Scales = null)
{
    const int SamplesPerSecond = 60, MostSamples = 60 * SamplesPerSecond;

    /// <param name="at">The value at a share of the clip.</param>
    public static Vector3[] Bake(float seconds, Func<float, Vector3> at) => Sampled(Samples(seconds, at));

    public static Quaternion[] Bake(float seconds, Func<float, Quaternion> at) =>
        Sampled(Samples(seconds, share => at(share).Normalized));

    /// <returns>One sample if it never changes.</returns>
    public static Vector3[] Sampled(Vector3[] samples) =>
        Array.TrueForAll(samples, sample => sample.Near(samples[0], 1e-5f)) ? [samples[0]] : samples;

    /// <summary>Of the two signs of a rotation, each sample gets that of its neighbour.</summary>
    public static Quaternion[] Sampled(Quaternion[] samples)
    {
        for (var i = 1; i < samples.Length; i++)
        {
            if (Quaternion.Dot(samples[i - 1], samples[i]) < 0)
                samples[i] = -samples[i];
        }

        return Array.TrueForAll(samples, sample => (sample - samples[0]).Length() < 1e-5f) ? [samples[0]] : samples;
    }

    /// <summary>Overwrites the channels it has.</summary>
    public void Sample(float share, ref BonePose pose)
    {
        if (Positions != null)
            pose.Position = Between(Positions, share);
        if (Scales != null)
            pose.Scale = Between(Scales, share);
        if (Rotations is not { } turns)
            return;

        var place = share * (turns.Length - 1);
        var index = (int)place;
        pose.Rotation = index + 1 < turns.Length
            ? Vector4.Lerp(turns[index].AsVector4(), turns[index + 1].AsVector4(), place - index).AsQuaternion()
            : turns[index];
    }

    static Vector3 Between(Vector3[] samples, float share)
    {
        var place = share * (samples.Length - 1);
        var index = (int)place;
        return index + 1 < samples.Length
            ? Vector3.Lerp(samples[index], samples[index + 1], place - index)
            : samples[index];
    }

    static T[] Samples<T>(float seconds, Func<float, T> at)
    {
        var spans = Math.Clamp((int)MathF.Ceiling(seconds * SamplesPerSecond), 1, MostSamples);
        var samples = new T[spans + 1];
        for (var i = 0; i <= spans; i++)
            samples[i] = at((float)i / spans);
        return samples;
    }
}
