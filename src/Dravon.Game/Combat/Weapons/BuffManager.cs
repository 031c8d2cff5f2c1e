namespace Dravon;

/// <summary>The buffs that modify the figures of cards and characters.</summary>
public sealed class BuffManager : MonoSingletonAuto<BuffManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("GeneralBuffCards.JSON", _ => { });
}
