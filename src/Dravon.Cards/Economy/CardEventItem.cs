namespace Dravon.Cards;

/// <summary>A sale of card packs.</summary>
public sealed class CardEventItem
{
    public string FriendlyID = "", Uid = "";

    /// <summary>One purchase for each of its buttons.</summary>
    public string[] PurchaseUIDs = [];

    public string[] ExampleRewards = [];

    /// <summary>In hexadecimal digits.</summary>
    public string BackgroundColour = "";

    public string[] AssetPath = [];

    /// <summary>Its pictures, each "key:file".</summary>
    public string[] RemoteContent = [];

    public string HeadingTextRaw => $"CARDEVENT_HDR_{FriendlyID}";

    public string HeadingSubTextRaw => $"CARDEVENT_SUBHDR_{FriendlyID}";

    public int GetCount() => PurchaseUIDs.Length;

    /// <returns>Empty past the last button.</returns>
    public string PurchaseUID(int index) => PurchaseUIDs.ElementAtOrDefault(index) ?? "";
}
