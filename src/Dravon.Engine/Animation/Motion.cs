namespace Dravon.Engine;

/// <summary>What a state plays: one clip, or further motions blended by one or two parameters.</summary>
sealed class Motion
{
    const float LeastWeight = 1e-3f;

    public Clip? Clip { get; init; }

    public float Speed { get; init; } = 1;

    /// <summary>Where it lies among its siblings.</summary>
    public Vector2 At { get; init; }

    /// <summary>The parameters' numbers; -1 for none.</summary>
    public (int X, int Y) By { get; init; } = (-1, -1);

    public Motion[] Parts { get; init; } = [];

    public IEnumerable<Clip> Clips => Clip != null ? [Clip] : Parts.SelectMany(part => part.Clips);

    /// <summary>Adds the clips that are heard at these parameter values. Their weights sum to the given one.</summary>
    public void Mix(float[] parameters, float weight, float speed, List<MixedClip> into)
    {
        if (Clip.Alive is { } clip)
            into.Add(new(clip, weight, clip.Length / (speed * Speed)));
        if (Parts.Length == 0)
            return;

        var point = new Vector2(parameters[By.X], By.Y < 0 ? 0 : parameters[By.Y]);
        Span<float> shares = stackalloc float[Parts.Length];
        var sum = 0f;
        for (var i = 0; i < Parts.Length; i++)
            sum += shares[i] = ShareOf(Parts[i], point);
        if (!(sum > 0))
            sum = shares[0] = 1;

        for (var i = 0; i < Parts.Length; i++)
        {
            if (shares[i] > 0)
                Parts[i].Mix(parameters, weight * shares[i] / sum, speed * Speed, into);
        }
    }

    // A part fades out on the way to each other one, and the nearest way counts. On a line that is plain
    // interpolation between neighbours; in a plane it needs no particular arrangement.
    float ShareOf(Motion part, Vector2 point)
    {
        var share = 1f;
        foreach (var other in Parts)
        {
            var way = other.At - part.At;
            if (way != default)
                share = MathF.Min(share, 1 - Vector2.Dot(point - part.At, way) / way.LengthSquared());
        }

        return share > LeastWeight ? share : 0;
    }
}

/// <param name="Seconds">One pass at the speed it has in its blend.</param>
readonly record struct MixedClip(Clip Clip, float Weight, float Seconds);
