namespace Dravon;

/// <summary>A template under the key that code and data know it by.</summary>
public sealed class AssetKeyValuePair
{
    public string Key = "";
    public SceneObject? Value;
}
