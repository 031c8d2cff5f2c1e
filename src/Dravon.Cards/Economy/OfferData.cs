namespace Dravon.Cards;

/// <summary>A bundle or a pack of gems that the store sells for real money.</summary>
public sealed class OfferData
{
    public string FriendlyID = "";

    /// <summary>The pieces of the condition under which it is offered.</summary>
    public string[] Criteria = [];

    public string QuestID = "";

    /// <summary>The store's product; empty if it has none.</summary>
    public string IapID = "";

    /// <summary>How it is presented: an entry of the offers' content.</summary>
    public string ContentID = "";

    /// <summary>Minutes for which it stays, once the player has seen it.</summary>
    public int Duration;

    /// <summary>The gems that it brings, and the amount that is shown struck through beside them.</summary>
    public int Gems, GemsPrevious;

    public string[] OfferItems = [];

    /// <summary>The entries that its dialog lists.</summary>
    public string[] OfferItemsDisplay = [];

    /// <summary>It has a screen of its own in place of the dialog.</summary>
    public bool OldSystemProxy;

    /// <summary>It is one of the shop's packs of gems.</summary>
    public bool GemStoreProxy;

    public string ResolvedCriteria => field ??= string.Concat(Criteria);

    public string StorageKey(string keyBase) => $"{keyBase}_{FriendlyID}";
}
