/*
 * Turns the profile behind a code into a list of short texts. OnCodeVerified passes the peeked
 * profile to BuildPreviewItems, which empties previewItems and lets the installed builder fill it;
 * GetPreviewItems hands out a copy.
 */
namespace Dravon;

// The few facts by which a player knows the profile behind a code.
public sealed partial class ProfileTransferUtil
{
    public delegate void PreviewItemsBuilder(MetaProfilePeek peek, List<string> items);

    readonly List<string> previewItems = [];
    PreviewItemsBuilder previewItemsBuilder = BuildPreviewItemsFromPeekList;

    /// <summary>Goes by the tunables' entries, such as "field:Name", "commodity:Gem" and "heroLevel:".</summary>
    public static void BuildPreviewItemsFromPeekList(MetaProfilePeek peek, List<string> items)
    {
        foreach (var entry in Tunables.ProfTransferPeekList)
        {
            // An entry needs exactly one colon, so "heroLevel" without it is ignored.
            // "commodity:Gem" adds up the cards whose FID is "commodityGem", and "field:" finds
            // public fields, not properties.
            var value = entry.Split(':') switch
            {
                ["field", var name] => typeof(MetaProfilePeek).GetField(name)?.GetValue(peek),
                ["commodity", var name] => GetCommodityCount(peek, $"commodity{name}"),
                ["playerLevel" or "heroLevel", _] => GetHeroLevel(peek),
                _ => null,
            };
            // A field that exists but holds null is skipped with the warning too; a count of 0 is
            // listed.
            if (value == null)
                Log.Warn($"[ProfileTransferUtil] Ignoring peek item : {entry}");
            else
                items.Add(value is Array list ? string.Join(',', list.Cast<object>()) : $"{value}");
        }
    }

    public static int GetCommodityCount(MetaProfilePeek peek, string friendlyID) =>
        peek.Cards?.Where(card => card.FID == friendlyID).Sum(card => card.Value) ?? 0;

    /// <summary>
    /// The level is that of the first hero card with a definition, or 1 if there is none.
    /// </summary>
    public static int GetHeroLevel(MetaProfilePeek peek) => (peek.Cards ?? [])
        .Where(card => card.Type == ProfileManager.HeroCardType)
        .Select(card => CardDefinitionManager.Instance.CardDefinition<HeroCardDefinition>(card.FID))
        .FirstOrDefault(hero => hero != null)?.Level ?? 1;

    public string[] GetPreviewItems() => [.. previewItems];

    /// <param name="builder">Null for the usual one.</param>
    public void InstallPreviewItemsBuilder(PreviewItemsBuilder? builder) =>
        previewItemsBuilder = builder ?? BuildPreviewItemsFromPeekList;

    void BuildPreviewItems(MetaProfilePeek? peek)
    {
        previewItems.Clear();
        if (peek != null)
            previewItemsBuilder(peek, previewItems);
    }
}
