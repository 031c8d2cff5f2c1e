namespace Dravon.Cards.Tests;

/// <summary>The game's real definitions, and small made-up ones, with players to ask them about.</summary>
static class World
{
    public static readonly DateTime Now = new(2030, 5, 6, 12, 0, 0, DateTimeKind.Utc);

    public static readonly CardCatalog Catalog = CardCatalog.Parse(Text(CardCatalog.FileName));
    public static readonly BuffCatalog Buffs = BuffCatalog.Parse(Text(BuffCatalog.FileName));
    public static readonly MetaConsts Tunables = MetaConsts.Parse(Text("TweakG_WW4301.JSON"));

    public static StoredPlayer Player(params MetaCard[] cards) => Player(Catalog, cards);

    public static StoredPlayer Player(CardCatalog catalog, params MetaCard[] cards) =>
        new(catalog, Buffs, Tunables, cards, Now);

    public static MetaCard Card(string id, int value = 0, float? secondsLeft = null) => new()
    {
        FID = id,
        IID = id,
        Value = value,
        LevelUpTime = secondsLeft is { } seconds ? new ServerTime(Now.AddSeconds(seconds)) : null,
    };

    public static BuildingCardDefinition Building(string id) => Catalog.CardDefinition<BuildingCardDefinition>(id)!;

    /// <summary>
    /// A card file whose lists hold one filler each, but for the one that is given. Quotes are single.
    /// </summary>
    public static CardCatalog CatalogOf(string type, params string[] definitions)
    {
        string[] types =
            "hero squad commodity building placement island collection misc attribute barrack rbase".Split(' ');
        var lists = types.Select(list =>
        {
            var entries = (list == type ? definitions : [$"'friendlyID':'{list}'"])
                .Select(entry => $"{{'cardType':'{list}',{entry}}}");
            return $"'{list}CardDefinitions':[{string.Join(',', entries)}]";
        });
        return CardCatalog.Parse($"{{{string.Join(',', lists)}}}".Replace('\'', '"'));
    }

    static string Text(string file) => File.ReadAllText(Path.Combine(Repository.Content, "server", file));
}
