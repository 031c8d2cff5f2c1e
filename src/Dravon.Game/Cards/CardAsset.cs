namespace Dravon;

/// <summary>One loaded picture or model of a card, and how many are showing it.</summary>
public sealed class CardAsset
{
    public string AssetPath = "";
    public int RefCount;
    public bool Loading;
    public int ReleaseCount;
}
