namespace Dravon.Engine;

/// <summary>What is shown in the place of content that is missing, so that the gap can be seen.</summary>
static class StandIn
{
    /// <returns>Null for a type that has none.</returns>
    public static object? For(Type type) =>
        type == typeof(Texture) ? Picture()
        : type == typeof(Mesh) ? Cube()
        : type == typeof(Material) ? BuiltInMaterials.StandIn
        : type == typeof(Material[]) ? new[] { BuiltInMaterials.StandIn }
        : null;

    public static Texture Picture()
    {
        const int Size = 16;
        var picture = new Texture(Size, Size) { Name = "Missing" };
        picture.SetBytes(new RectInt(0, 0, Size, Size), Checks(Size, Size));
        return picture;
    }

    /// <summary>Four by four fields in magenta and black, as RGBA.</summary>
    public static byte[] Checks(int width, int height)
    {
        var pixels = new byte[width * height * 4];
        for (var i = 0; i < width * height; i++)
        {
            pixels[i * 4] = pixels[i * 4 + 2] = (byte)((i % width * 4 / width + i / width * 4 / height) % 2 * 255);
            pixels[i * 4 + 3] = 255;
        }

        return pixels;
    }

    public static SceneObject Model(string path)
    {
        var model = SceneObject.NewTemplate(Path.GetFileNameWithoutExtension(path));
        model.Add<MeshHolder>().SharedMesh = Cube();
        model.Add<MeshRenderer>().SharedMaterial = BuiltInMaterials.StandIn;
        return model;
    }

    public static Mesh Cube()
    {
        var cube = new Mesh { Name = "Missing" };
        cube.SetVertices(
            [.. Enumerable.Range(0, 8).Select(i => new Vector3((i & 1) - 0.5f, i >> 1 & 1, (i >> 2) - 0.5f))]);
        cube.SetTriangles([
            0, 2, 3, 0, 3, 1, 5, 7, 6, 5, 6, 4, 4, 6, 2, 4, 2, 0,
            1, 3, 7, 1, 7, 5, 2, 6, 7, 2, 7, 3, 4, 0, 1, 4, 1, 5,
        ]);
        cube.RecalculateNormals();
        return cube;
    }
}
