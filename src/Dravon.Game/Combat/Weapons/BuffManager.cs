namespace Dravon;

/// <summary>The buffs that modify the figures of cards and characters.</summary>
public sealed class BuffManager : MonoSingletonAuto<BuffManager>
{
    /// <summary>Empty until the boot has read their file.</summary>
    public BuffCatalog Definitions { get; private set; } = new();

    public BuffDefinition? GetGeneralBuff(string? buffID) => Definitions.Find(buffID);

    public int EnumerateData() => 1;

    public void LoadData() =>
        ServerDataManager.Instance.RequestDataFile(BuffCatalog.FileName, json => Definitions = BuffCatalog.Parse(json));
}
