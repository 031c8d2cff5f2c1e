using System.Text.Json;

namespace Dravon;

/// <summary>How each offer is presented: its dialog, texts and pictures.</summary>
public sealed class OfferContentManager : MonoSingletonAuto<OfferContentManager>
{
    const string FileName = "OfferContent.JSON";

    OfferContent[] offerContentList = [];

    /// <summary>The id under which a picture is registered.</summary>
    public static string CreateContentID(string friendlyID, string key) => $"{friendlyID}:{key}";

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2(FileName, Load);

    public OfferContent? GetOfferContentByFriendlyID(string id) =>
        Array.Find(offerContentList, content => content.FriendlyID == id);

    /// <summary>Whether there is such a picture.</summary>
    public bool ValidateContentID(string friendlyID, string key) =>
        RemoteContentManager.Instance.HasRemoteAsset(CreateContentID(friendlyID, key));

    /// <summary>The game can be played without offers, so a bad file does not fail its group.</summary>
    void Load(string json)
    {
        try
        {
            offerContentList = ServerDataExtensions.ReadRecords<DataList<OfferContent>>(FileName, json).Data;
        }
        catch (JsonException e)
        {
            Log.Error($"{FileName}: {e.Message}");
            return;
        }

        foreach (var content in offerContentList)
        {
            var folder = $"{MetaConstsManager.MetaConsts.OfferContentURL}/{content.ContentID}";
            foreach (var (key, file) in content.Pictures())
                RemotePictures.Register(CreateContentID(content.FriendlyID, key), folder, file, mipMap: true);
        }
    }

    /// <summary>The presentation of one offer.</summary>
    public sealed class OfferContent
    {
        public string FriendlyID = "", Uid = "", LanguageID = "";

        /// <summary>The folder of its pictures.</summary>
        public string ContentID = "";

        /// <summary>The dialog's name after "UIRoot:".</summary>
        [RefersTo(NameKind.Dialog)] public string DialogID = "";

        /// <summary>Each "key:file".</summary>
        public string[] ContentImages = [];

        /// <summary>Each "block:text key" or "prefix:block:text key".</summary>
        public string[] TextMapping = [];

        /// <summary>For each item that an offer can list: "item|key:value|key:value".</summary>
        public string[] PanelItemMapping = [];

        Dictionary<string, string>? resolvedTextMapping;
        Dictionary<string, Dictionary<string, string>>? resolvedPanelItemMapping;

        /// <returns>The control's own key if no text is given for it.</returns>
        public string GetTextKey(string controlKey) =>
            (resolvedTextMapping ??= ResolveTextMapping()).GetValueOrDefault(controlKey, controlKey);

        /// <summary>The shortest start of the item's name that is known counts: "gems" serves for "gems:200".</summary>
        public Dictionary<string, string> GetPanelItemMapping(string panelItem)
        {
            var parts = panelItem.Split(':');
            for (var count = 1; count <= parts.Length; count++)
            {
                if (ResolvedPanelItemMapping().TryGetValue(string.Join(':', parts[..count]), out var values))
                    return values;
            }

            Log.Error($"Panel item not found - {panelItem}");
            return [];
        }

        public Dictionary<string, Dictionary<string, string>> ResolvedPanelItemMapping()
        {
            if (resolvedPanelItemMapping != null)
                return resolvedPanelItemMapping;

            resolvedPanelItemMapping = [];
            foreach (var parts in PanelItemMapping.Select(entry => entry.Split('|')))
                resolvedPanelItemMapping[parts[0]] = ReadPairs(parts[1..]);
            return resolvedPanelItemMapping;
        }

        /// <summary>The dialog's own, then those of the items, whose keys end in the item's name.</summary>
        internal IEnumerable<(string Key, string File)> Pictures()
        {
            foreach (var (key, file) in ReadPairs(ContentImages))
                yield return (key, file);

            foreach (var (item, values) in ResolvedPanelItemMapping())
            {
                foreach (var (key, file) in values.Where(value => value.Key.Contains("Image")))
                    yield return (key + item, file);
            }
        }

        Dictionary<string, string> ReadPairs(string[] entries)
        {
            foreach (var entry in entries.Where(entry => entry.Count(':') != 1))
                Log.Error($"{FileName}: \"{entry}\" of {FriendlyID} is not a key and a value");
            return Pairs.ToMap(entries);
        }

        Dictionary<string, string> ResolveTextMapping()
        {
            Dictionary<string, string> texts = [];
            foreach (var parts in TextMapping.Select(entry => entry.Split(':')))
            {
                if (parts is [var block, var text])
                    texts[$"TextBlock:{block}"] = text;
                else if (parts is [var prefix, var inner, var innerText])
                    texts[$"{prefix}_TextBlock:{inner}"] = innerText;
            }

            return texts;
        }
    }
}
