namespace Dravon.Engine;

/// <summary>Draws a mesh that follows bones. They may belong to any skeleton, and be replaced at any time.</summary>
public sealed class SkinnedRenderer : Renderer
{
    /// <summary>
    /// In the order of the mesh's <see cref="MeshSkin.BoneNames"/>. A missing one counts as the root bone.
    /// </summary>
    public Transform?[] Bones = [];

    public Transform? RootBone;

    Vector4[] pose = [];
    Box posedBounds;
    long posedSignature;

    public Mesh? Mesh { get; set => Change(ref field, value); }

    public override Box Bounds
    {
        get
        {
            RenewPose();
            return DrawnInWorld ? posedBounds : base.Bounds;
        }
    }

    /// <summary>Three rows of a matrix for each bone, from the mesh into the world.</summary>
    internal ReadOnlySpan<Vector4> Pose => pose;

    internal override Mesh? DrawnMesh => Mesh;

    internal override bool DrawnInWorld => Mesh.Alive?.Skin != null;

    Transform Bone(int index) => (index < Bones.Length ? Bones[index] : null).Alive ?? RootBone.Alive ?? Transform;

    void RenewPose()
    {
        if (Mesh == null || Mesh.Skin is not { } skin)
            return;

        var count = skin.BindPoses.Length;
        long signature = Mesh.Id;
        for (var i = 0; i < count; i++)
            signature = signature * 1_000_003 + ((long)Bone(i).Id << 32) + Bone(i).Version;
        if (signature == posedSignature)
            return;

        posedSignature = signature;
        if (pose.Length != count * 3)
            pose = new Vector4[count * 3];

        posedBounds = Box.FromCorners(new Vector3(float.MaxValue), new Vector3(float.MinValue));
        for (var i = 0; i < count; i++)
        {
            ref readonly var world = ref Bone(i).LocalToWorld;
            var rows = Matrix4x4.Transpose(skin.BindPoses[i] * world);
            (pose[i * 3], pose[i * 3 + 1], pose[i * 3 + 2]) = (rows.X, rows.Y, rows.Z);
            if (skin.Reach[i] == 0)
                continue;

            var scale = MathF.Max(world.X.Length(), MathF.Max(world.Y.Length(), world.Z.Length()));
            posedBounds.Enclose(new Box(world.Translation, new Vector3(2 * skin.Reach[i] * scale)));
        }
    }
}
