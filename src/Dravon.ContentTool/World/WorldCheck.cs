using System.Text.Json;
using System.Text.RegularExpressions;

namespace Dravon.ContentTool;

/// <summary>Tests the server's data files against each other, and against the rules of ids, land and ways.</summary>
public sealed partial class WorldCheck
{
    const string RulesFile = "ServerRules.JSON";

    static readonly string[] WaitingCards = ["miscPackFree", MiscCards.TroopRequest, MiscCards.TroopDonations];

    /// <summary>What a purchase button can show a price in.</summary>
    static readonly string[] Currencies =
        ["Gold", "Oil", "Elixir", "Gem", "Hero", "XP", "Trophy", "VIP", "Ticket", "LandUnlock"];

    readonly Func<string, string> readFile;
    readonly Action<string, object?>? fileRead;
    readonly List<string> problems = [];
    readonly HashSet<(string Where, string Rule)> told = [];
    readonly CardCatalog cards;
    readonly BuffCatalog buffs;
    readonly MetaConsts tunables;
    readonly MissionCatalog missions;
    readonly Dictionary<string, string> texts;
    readonly MetaGachaBest[] packs;
    readonly Rules rules;

    /// <summary>The texts of all files read so far, by their names.</summary>
    readonly Dictionary<string, string> files = [];

    WorldCheck(Func<string, string> readFile, Action<string, object?>? fileRead)
    {
        (this.readFile, this.fileRead) = (readFile, fileRead);
        cards = Read(CardCatalog.FileName, json => CardCatalog.Parse(json, UnknownKey));
        buffs = Read(BuffCatalog.FileName, json => BuffCatalog.Parse(json, UnknownKey));
        tunables = Read(ProfileManager.CreateTweakFileName(), json => MetaConsts.Parse(json, UnknownKey));
        missions = Read(MissionCatalog.FileName, json => MissionCatalog.Parse(json, UnknownKey));
        texts = Read("QuorlLocalisedText_en.JSON", Json.Read<Dictionary<string, string>>);
        packs = Rows<MetaGachaBest>("GachaBests2");
        rules = Read(RulesFile, Json.Read<Rules>);
    }

    /// <summary>Logs every rule that the files of a folder break.</summary>
    /// <param name="fileRead">Gets the name and the records of each file.</param>
    public static void Run(string serverFolder, Action<string, object?> fileRead)
    {
        foreach (var problem in Problems(file => File.ReadAllText(Path.Combine(serverFolder, file)), fileRead))
            Log.Error(problem);
    }

    /// <param name="readFile">Gives the text of a data file by its name.</param>
    public static List<string> Problems(Func<string, string> readFile, Action<string, object?>? fileRead = null)
    {
        try
        {
            var check = new WorldCheck(readFile, fileRead);
            check.CheckCards();
            check.CheckCombat();
            check.CheckLand();
            check.CheckGoals();
            return check.problems;
        }
        catch (Exception e) when (e is JsonException or IOException)
        {
            return [e.Message];
        }
    }

    /// <summary>What a card's base has wrong, all its levels have from there, and it is told once.</summary>
    void Expect(bool holds, object? where, string rule)
    {
        var place = $"{where}";
        if (!holds && !told.Contains((FriendlyIDs.Base(place), rule)) && told.Add((place, rule)))
            problems.Add($"{PlaceOf(place)}{place}: {rule}");
    }

    /// <summary>The file and line of the record that has this id, or whose id begins the text.</summary>
    string PlaceOf(string where)
    {
        var record = new Regex($@"""(?:friendlyID|uid|id|hash|name)"":""{Regex.Escape(where.Split(' ')[0])}""", RegexOptions.IgnoreCase);
        foreach (var (file, text) in files)
        {
            if (record.Match(text) is { Success: true } place)
                return $"server/{file}({text.AsSpan(0, place.Index).Count('\n') + 1}): ";
        }

        return "";
    }

    void UnknownKey(string key) => problems.AddUnique($"{key}: nothing reads this key");

    T Read<T>(string file, Func<string, T> parse)
    {
        try
        {
            var records = parse(files[file] = readFile(file));
            fileRead?.Invoke(file, records);
            return records;
        }
        catch (JsonException e)
        {
            throw new JsonException($"{file}: {e.Message}", e);
        }
    }

    /// <summary>Into the records that the game reads the file into, and as strictly.</summary>
    T[] Rows<T>(string name) => Read($"{name}.JSON", json => FieldReader.Read<T[]>(json, UnknownKey));

    bool IsCard(string? id) => cards.CardDefinition(id) != null;

    void ExpectCards(IEnumerable<string>? ids, object where) => ExpectKnown(ids, IsCard, where, "card");

    void ExpectBuffs(IEnumerable<string>? ids, object where) =>
        ExpectKnown(ids, id => buffs.Find(id) != null, where, "buff");

    void ExpectTexts(IEnumerable<string?> keys, object where) =>
        ExpectKnown(keys, texts.ContainsKey, where, "English text");

    /// <summary>Names that are left out or empty are no fault.</summary>
    void ExpectKnown(IEnumerable<string?>? names, Func<string, bool> isKnown, object where, string kind)
    {
        foreach (var name in names ?? [])
            Expect(string.IsNullOrEmpty(name) || isKnown(name), where, $"there is no {kind} \"{name}\"");
    }

    /// <summary>A cost or reward is an amount of a commodity, a pack, or one other card.</summary>
    void ExpectAmounts(IEnumerable<string>? entries, object where)
    {
        foreach (var entry in entries ?? [])
        {
            var isSound = Commodities.IsCommodity(entry)
                ? Pairs.TryParse(entry, out var commodity, out var amount) && IsCard(commodity) && amount > 0
                : IsCard(entry) || Array.Exists(packs, pack => pack.Name == entry);
            Expect(isSound, where, $"\"{entry}\" is no card, no pack and no amount above 0 of a commodity");
        }
    }

    void ExpectAmounts(IEnumerable<CommodityAmount> amounts, object where) =>
        ExpectAmounts(amounts.Select(amount => $"{amount}"), where);

    void ExpectPrice(CommodityAmount[] costs, object where)
    {
        ExpectAmounts(costs, where);
        var kind = (costs.FirstOrDefault().Commodity ?? Commodities.Gem).Replace(Commodities.Prefix, "");
        Expect(Currencies.Contains(kind) || kind.HasPrefix("Medal"), where, $"no button can show a price in {kind}");
    }

    void ExpectUnique(IEnumerable<string> ids, object where)
    {
        foreach (var (id, count) in ids.CountBy(id => id))
            Expect(count == 1, where, $"\"{id}\" stands there {count} times");
    }
}
