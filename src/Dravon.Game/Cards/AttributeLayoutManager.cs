namespace Dravon;

/// <summary>Where each attribute sits on the skill charts.</summary>
public sealed partial class AttributeLayoutManager : MonoSingletonAuto<AttributeLayoutManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("AttributeCardsLayout.JSON", _ => { });
}
