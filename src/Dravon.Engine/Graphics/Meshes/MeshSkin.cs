namespace Dravon.Engine;

/// <summary>Which bones move each vertex of a mesh, and where those bones stood when it was modelled.</summary>
public sealed class MeshSkin
{
    /// <param name="bindPoses">For each bone, from the mesh's space into the bone's.</param>
    /// <param name="weights">One for each of <paramref name="vertices"/>.</param>
    /// <exception cref="ArgumentException">The weights do not fit the vertices or the bones.</exception>
    public MeshSkin(string[] boneNames, Matrix4x4[] bindPoses, BoneWeights[] weights, ReadOnlySpan<Vector3> vertices)
    {
        if (weights.Length != vertices.Length || boneNames.Length != bindPoses.Length)
            throw new ArgumentException("A skin needs weights for each vertex and a pose for each bone.");

        (BoneNames, BindPoses, Weights) = (boneNames, bindPoses, weights);
        Reach = new float[bindPoses.Length];
        for (var vertex = 0; vertex < weights.Length; vertex++)
        {
            var (bones, shares) = weights[vertex];
            Rigid &= shares.X > 0.999f;
            for (var i = 0; i < 4; i++)
            {
                var bone = (int)bones[i];
                if (bone < 0 || bone >= bindPoses.Length)
                    throw new ArgumentException($"A vertex follows bone {bone} of {bindPoses.Length}.");
                if (shares[i] > 0)
                    Reach[bone] = MathF.Max(Reach[bone], Vector3.Transform(vertices[vertex], bindPoses[bone]).Length());
            }
        }
    }

    /// <summary>In the order in which a renderer must list its bones.</summary>
    public IReadOnlyList<string> BoneNames { get; }

    internal Matrix4x4[] BindPoses { get; }

    internal BoneWeights[] Weights { get; }

    /// <summary>How far each bone's farthest vertex is from it.</summary>
    internal float[] Reach { get; }

    /// <summary>Every vertex follows one bone only.</summary>
    internal bool Rigid { get; } = true;
}

/// <summary>Up to four bones by their number, the strongest first, and their shares.</summary>
public readonly record struct BoneWeights(Vector4 Bones, Vector4 Shares);
