namespace Dravon;

/// <summary>The definitions of all cards, by friendly id.</summary>
public sealed class CardDefinitionManager : MonoSingletonAuto<CardDefinitionManager>
{
    /// <summary>Empty until the boot has read the card file.</summary>
    public CardCatalog Catalog { get; private set; } = new();

    public int EnumerateData() => 1;

    public void LoadData() =>
        ServerDataManager.Instance.RequestDataFile(CardCatalog.FileName, json => Catalog = CardCatalog.Parse(json));
}
