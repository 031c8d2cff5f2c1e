/*
 * Joins the days read from a data file with the profile's next day and start time to list the
 * bonus games to come. RequestEndMakeItRain stores a finished game's result in the device's
 * preferences, then asks the profile for the reward; GetCompletedRewards reads those results back.
 * Until LoadData's answer arrives, the list of coming days is empty and no game starts.
 */
namespace Dravon;

/// <summary>The calendar of the daily game in which the player prints banknotes.</summary>
public sealed class DailyLoginManager : MonoSingletonAuto<DailyLoginManager>
{
    const string ResultsCacheKey = "dlMIRRes_D";
    const int UsualDays = 4;

    MakeItRainData[] makeItRainData = [];

    static ProfileManager Profile => ProfileManager.Instance;

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestRecords<DataList<MakeItRainData>>(
        "DailyLogIn.JSON",
        file => makeItRainData = file.Data);

    /// <returns>Null until the file has been read.</returns>
    public MakeItRainData? GetDayRainData(int day) => MakeItRainData.OfDay(makeItRainData, day, Profile.Rules);

    public bool IsVisible() => DailyGiftRule.BonusGameVisible(Profile.Rules);

    public bool IsActive() => IsVisible() && Profile.GetServerTime() >= GetOpenTime();

    /// <summary>Today's game has not been played yet.</summary>
    public bool IsDue() => IsActive() && GetActiveRewards(1) is [var today] && !today.Pending();

    public DateTime GetOpenTime() => DailyGiftRule.BonusGameOpens(Profile.Rules);

    public int GetRainNextStartDay() => Profile.RainDay;

    public ServerTime GetRainNextStartTime() => new(DailyGiftRule.NextBonusGame(Profile.Rules));

    /// <summary>
    /// Day and start move together: if day 5 starts at noon, ahead = 2 gives day 7 at noon two days
    /// later. A day without data is left out, so the list can be shorter than numDays.
    /// </summary>
    public List<DailyLoginDisplay> GetActiveRewards(int numDays = UsualDays) =>
    [
        .. from ahead in Enumerable.Range(0, numDays)
           let day = GetDayRainData(GetRainNextStartDay() + ahead)
           where day != null
           select DailyLoginDisplay.Of(day, new ServerTime(GetRainNextStartTime().Time.AddDays(ahead))),
    ];

    /// <summary>The latest first. Only days that were played on this device are known.</summary>
    public List<DailyLoginDisplay> GetCompletedRewards(int numDays = UsualDays) =>
    [
        .. Enumerable.Range(1, numDays)
            .Select(back => PlayerPrefsHelper.ReadString($"{ResultsCacheKey}{GetRainNextStartDay() - back}", null))
            .OfType<string>()
            .Select(DailyLoginDisplay.Of),
    ];

    public void RequestStartMakeItRain(ServerResponseDel? del)
    {
        var day = GetDayRainData(GetRainNextStartDay());
        if (day != null)
            CashSwipe.Instance.Initialise(day);
        // True reports an error, here a day without data. The call comes once the game is set up,
        // not when it ends.
        del?.Invoke(day == null);
    }

    public void RequestEndMakeItRain(int day, int cash, int special, ServerResponseDel? del)
    {
        var now = Profile.GetServerTime().ToLocalTime();
        PlayerPrefsHelper.WriteInt("rainLastTimeYear", now.Year);
        PlayerPrefsHelper.WriteInt("rainLastTimeMonth", now.Month);
        PlayerPrefsHelper.WriteInt("rainLastTimeDay", now.Day);
        PlayerPrefsHelper.WriteInt("rainLastTimeHour", now.Hour);
        PlayerPrefsHelper.WriteInt("rainLastTimeMinute", now.Minute);
        PlayerPrefsHelper.WriteInt("rainLastDay", day);
        // DailyLoginDisplay.Of reads these fields by position: day 3 with 500 cash, 2 special and
        // a value of 20 is "3|500|2|20". Without data for the day the last field is empty, which
        // gives denomination 0 and not the default 10.
        PlayerPrefsHelper.WriteString(
            $"{ResultsCacheKey}{day}", $"{day}|{cash}|{special}|{GetDayRainData(day)?.CashValue}");
        Profile.RequestRainReward(cash, special, del);
    }
}
