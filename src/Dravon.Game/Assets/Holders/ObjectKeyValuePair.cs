namespace Dravon;

/// <summary>An asset of any kind under its key.</summary>
public sealed class ObjectKeyValuePair
{
    public string Key = "";
    public EngineObject? Value;
}
