/*
 * Runs one routine at start: it switches asset bundles on, updates the base package, loads a fixed
 * model and copies it, then logs the mesh found below the copy. Each step waits for the one
 * before, and a missing asset, copy or mesh ends in the same error line.
 */
namespace Dravon;

/// <summary>A diagnostic: installs the base package, loads one model from it and logs the size of its mesh.</summary>
public sealed class AssetBundleLoader : Script
{
    const string TestMesh = "Assets/Models/Goods/chest_big.glb";

    protected override void OnStarted() => Run(Examine());

    /// <summary>
    /// UV3, UV4 and Tangents are fixed zeros, not measured from the mesh.
    /// </summary>
    static string Describe(Mesh mesh)
    {
        (string Name, int Count)[] sizes =
        [
            ("Vertices", mesh.VertexCount), ("Triangles", mesh.Triangles().Length),
            ("UV1", mesh.Uv(0).Length), ("UV2", mesh.Uv(1).Length), ("UV3", 0), ("UV4", 0),
            ("Colors", mesh.Colours.Length), ("Normals", mesh.Normals.Length), ("Tangents", 0),
        ];
        return string.Concat(sizes.Select(size => $"{size.Name}: {size.Count}\n"));
    }

    Steps Examine()
    {
        // Set before the update and the load, and left on afterwards.
        AssetManager.Instance.UseAssetBundles = true;
        yield return Run(AssetManager.Instance.UpdateContent([ContentPackage.BaseID + "|"], [], "", _ => { }));

        var assetRef = AssetManager.LoadAsset(TestMesh);
        yield return assetRef;

        var copy = assetRef.GetAsset<SceneObject>().Alive?.Copy();
        if (copy.Alive?.Below<MeshHolder>().Alive?.SharedMesh.Alive is { } mesh)
            Log.Info(Describe(mesh));
        else
            Log.Error("NO ASSETREF");
    }
}
