/*
 * Keeps the purchase file in three forms that Load replaces together: the list in file order, a
 * map by item id and a map from each delivered entry to the items that deliver it. The lookups
 * only read these maps, so before the file is loaded they find nothing.
 */
namespace Dravon;

/// <summary>All that the player can buy with the game's own currencies.</summary>
public sealed class MetaPurchaseManager : MonoSingletonAuto<MetaPurchaseManager>
{
    Dictionary<string, List<PurchaseItem>> metaPurchaseIDToItemMap = [];
    Dictionary<string, PurchaseItem> metaPurchaseUIDToItemMap = [];

    /// <summary>In the order of the file.</summary>
    public IReadOnlyList<PurchaseItem> MetaPurchaseItems { get; private set; } = [];

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestRecords<DataList<PurchaseItem>>("Purchase.JSON", Load);

    public PurchaseItem? GetPurchaseItem(string uid) => metaPurchaseUIDToItemMap.GetValueOrDefault(uid);

    /// <param name="friendlyID">A card, or a whole "commodity:amount".</param>
    /// <returns>Null if no item delivers it.</returns>
    public IReadOnlyList<PurchaseItem>? GetPurchaseItemsByCardID(string friendlyID) =>
        metaPurchaseIDToItemMap.GetValueOrDefault(friendlyID);

    /// <inheritdoc cref="GetPurchaseItemsByCardID"/>
    public List<PurchaseItem>? GetPurchaseItemsByCardIDAndContext(string friendlyID, string context) =>
        GetPurchaseItemsByCardID(friendlyID)?.Where(item => item.Context == context).ToList();

    void Load(DataList<PurchaseItem> file)
    {
        MetaPurchaseItems = file.Data;
        metaPurchaseUIDToItemMap = file.LastBy(item => item.Id);
        // A new map drops entries that the new file no longer has, and leaves lists already handed
        // out by GetPurchaseItemsByCardID unchanged.
        metaPurchaseIDToItemMap = [];
        foreach (var item in file.Data)
        {
            foreach (var entry in item.Items)
            {
                // An item that delivers two different entries is listed under both, and items that
                // share an entry keep their file order there.
                if (!metaPurchaseIDToItemMap.TryGetValue(entry, out var sources))
                    metaPurchaseIDToItemMap[entry] = sources = [];
                sources.Add(item);
            }
        }
    }
}
