namespace Dravon.Engine;

/// <summary>A bone's place under its parent. While poses are being summed, the rotation is not of length 1.</summary>
record struct BonePose(Vector3 Position, Quaternion Rotation, Vector3 Scale)
{
    public static BonePose Unmoved => new(default, Quaternion.Identity, Vector3.One);

    public static BonePose Of(Transform bone) => new(bone.LocalPosition, bone.LocalRotation, bone.LocalScale);

    public void Add(in BonePose other, float weight)
    {
        // A rotation and its negative are the same turn: take the one on the near side.
        var turn = other.Rotation.AsVector4();
        var sum = Rotation.AsVector4();
        Rotation = (sum + turn * (Vector4.Dot(sum, turn) < 0 ? -weight : weight)).AsQuaternion();
        Position += other.Position * weight;
        Scale += other.Scale * weight;
    }
}
