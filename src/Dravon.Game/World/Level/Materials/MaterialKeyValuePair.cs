namespace Dravon;

/// <summary>A material under a key.</summary>
public sealed class MaterialKeyValuePair
{
    public string Key = "";
    public Material? Value;
}
