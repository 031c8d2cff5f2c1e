namespace Dravon;

/// <summary>The steps of the tutorial, and how far the player is in them.</summary>
public sealed partial class TutorialEventManager : MonoSingletonAuto<TutorialEventManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("TutorialData.JSON", _ => { });
}
