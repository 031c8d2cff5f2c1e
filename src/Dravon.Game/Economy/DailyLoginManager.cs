namespace Dravon;

/// <summary>The days of the bonus game that follows a daily login.</summary>
public sealed partial class DailyLoginManager : MonoSingletonAuto<DailyLoginManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("DailyLogIn.JSON", _ => { });
}
