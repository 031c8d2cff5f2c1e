namespace Dravon;

/// <summary>An animation controller under its key.</summary>
public sealed class AnimKeyValuePair
{
    public string Key = "";
    public AnimatorGraph? Value;
}
