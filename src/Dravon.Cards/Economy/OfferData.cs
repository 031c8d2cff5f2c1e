namespace Dravon.Cards;

/// <summary>A bundle or a crate of gems that the store has.</summary>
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

    /// <summary>Of a crate of gems: how long the player then waits for the next.</summary>
    public int WaitDays;

    /// <summary>All that it pays, gems included. Without any it pays its <see cref="Gems"/>.</summary>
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
