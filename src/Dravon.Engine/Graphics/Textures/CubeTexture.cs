namespace Dravon.Engine;

/// <summary>Surroundings to be mirrored: six square faces side by side, in the order +x, -x, +y, -y, +z, -z.</summary>
public sealed class CubeTexture(int size) : Texture(size * 6, size);
