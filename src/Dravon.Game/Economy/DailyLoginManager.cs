namespace Dravon;

/// <summary>The calendar of the daily game in which the player prints banknotes.</summary>
public sealed partial class DailyLoginManager : MonoSingletonAuto<DailyLoginManager>
{
    MakeItRainData[] makeItRainData = [];

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestRecords<DataList<MakeItRainData>>(
        "DailyLogIn.JSON",
        file => makeItRainData = file.Data);

    /// <returns>Null until the file has been read.</returns>
    public MakeItRainData? GetDayRainData(int day) => MakeItRainData.OfDay(makeItRainData, day);

    public bool IsVisible() => Tunables.ShowPrintFactory_Android
        && ProfileManager.Instance.Commodity("commodityProgression") >= Tunables.DailyLoginMinProgression;

    public bool IsActive() => IsVisible() && ProfileManager.Instance.GetServerTime() >= GetOpenTime();

    /// <summary>A new player waits some hours for the first game.</summary>
    public DateTime GetOpenTime()
    {
        var firstLogin =
            ProfileManager.Instance.GetProfile().FirstLogin?.Time ?? ProfileManager.Instance.GetServerTime();
        return firstLogin.AddHours(Tunables.DailyLoginMinHours);
    }

    public int GetRainNextStartDay() => ProfileManager.Instance.RainDay;

    /// <summary>The midnight after the last game.</summary>
    public ServerTime GetRainNextStartTime() =>
        new(RewardManager.QuantiseToDay(ProfileManager.Instance.RainLastTime?.Time ?? default).AddDays(1));
}
