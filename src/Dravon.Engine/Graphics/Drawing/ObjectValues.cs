using System.Runtime.CompilerServices;

namespace Dravon.Engine;

/// <summary>What a shader learns of the object that a vertex belongs to, as rows of four floats.</summary>
struct ObjectValues
{
    public const int Rows = 4 + EachValues.Count;

    /// <summary>A point's world x, y and z are its products with these.</summary>
    public Vector4 ToX, ToY, ToZ;

    /// <summary>The layer of its page, or for a skinned mesh where its bones begin.</summary>
    public float Index;

    public float ReceivesShadows, Bottom, PerHeight;
    public EachValues Each;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Place(in Matrix4x4 where)
    {
        var rows = Matrix4x4.Transpose(where);
        (ToX, ToY, ToZ) = (rows.X, rows.Y, rows.Z);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void MoveTo(in Vector4 place) => (ToX.W, ToY.W, ToZ.W) = (place.X, place.Y, place.Z);
}

/// <summary>The values of a material that may differ within one draw.</summary>
[InlineArray(Count)]
struct EachValues
{
    public const int Count = 4;

    Vector4 first;
}
