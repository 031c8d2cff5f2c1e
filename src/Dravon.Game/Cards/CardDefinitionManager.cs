namespace Dravon;

/// <summary>The client's card definitions, as the server's card file last gave them.</summary>
public sealed class CardDefinitionManager : MonoSingletonAuto<CardDefinitionManager>
{
    /// <summary>The kinds of pictures and models that a card can be shown by.</summary>
    public enum CardGFXType
    {
        Large,
        Small,
        HUD,
        MapIcon,
        BuildingBanner,
        BuildingThumbnail,
        MapModel,
        CharHead,
        SpinForCashUI,
    }

    readonly MetaCard theFakeCard = new();

    /// <summary>Empty until the boot has read the card file.</summary>
    public CardCatalog Catalog { get; private set; } = new();

    /// <summary>The card of a building that is being placed, before the server knows of it.</summary>
    public MetaCard FakeCard => theFakeCard;

    static RuleContext Rules => ProfileManager.Instance.Rules;

    /// <summary>What players call a card; a member has one name for all levels, under the base id.</summary>
    public static string TitleOf(string? id) => TextManager.Msg(TitleKeyOf(id));

    public static string TitleKeyOf(string? id) =>
        Instance.CardDefinition<BuildingCardDefinition>(id)?.Name ?? $"CTITLE_{id}";

    /// <summary>A member's number and name.</summary>
    public static string FullNameOf(SquadCardDefinition member) =>
        $"{TextManager.Msg($"CNUMBER_{member.BaseID}")} {TitleOf(member.BaseID)}";

    public static string GenericCardTitleText(MetaCard card) => TitleOf(card.FID);

    public static string GenericCardBodyText(MetaCard card) => TextManager.Msg($"CBODY_{card.FID}");

    public static MetaID DEBUG_GetFreeInternalID() => MetaID.DebugFreeID();

    public static string InternalIDToFriendlyID(MetaID id) => Rules.FindCard(id)?.FID ?? "";

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile(CardCatalog.FileName, Load);

    /// <summary>
    /// Takes a new card file. One that cannot be read throws, and leaves the old definitions in place.
    /// </summary>
    public void Load(string json)
    {
        var span = new Utils.DebugTimeSpan("[SDATA] AllTheCards");
        Catalog = CardCatalog.Parse(json);
        span.Log();
    }

    public CardDefinition? CardDefinition(string? friendlyID) => Catalog.CardDefinition(friendlyID);

    public T? CardDefinition<T>(string? friendlyID) where T : CardDefinition => Catalog.CardDefinition<T>(friendlyID);

    public IReadOnlyList<T> CardDefinitions<T>() where T : CardDefinition => Catalog.CardDefinitions<T>();

    public IReadOnlyList<CardDefinition> CardDefinitions(Type definitionClass) =>
        Catalog.CardDefinitions(definitionClass);

    public CardDefinitionContainer? CardDefinitionsContainer<T>() where T : CardDefinition =>
        Catalog.CardDefinitionsContainer<T>();

    public string CardTypeFromFriendlyID(string? friendlyID) => Catalog.CardTypeFromFriendlyID(friendlyID);

    public MetaCard? InstanceCardFromFriendlyID(string id) => Catalog.InstanceCardFromFriendlyID(id);

    public MetaCard? InstanceCardFromDefinition(CardDefinition? definition, string initialiser) =>
        Catalog.InstanceCardFromDefinition(definition, initialiser);

    /// <summary>A card to show a reward by. It is made like any other that nobody owns.</summary>
    public MetaCard? DummyCardFromFriendlyID(string id) => Catalog.InstanceCardFromFriendlyID(id);

    public CardRarity GetRarity(string friendlyID, CardRarity fallback = CardRarity.Unknown) =>
        Catalog.GetRarity(friendlyID, fallback);

    public void InitialiseFakeCard()
    {
        theFakeCard.IID = CardExtensions.FakeCardIID;
        theFakeCard.FID = "";
        (theFakeCard.X, theFakeCard.Y, theFakeCard.A, theFakeCard.AA) = ([-1], [-1], [0], null);
    }

    protected override void OnCreate() => InitialiseFakeCard();
}
