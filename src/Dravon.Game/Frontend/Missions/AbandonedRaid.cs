namespace Dravon;

/// <summary>A raid on a captain that was lost because the game was closed. The next start tells of it, once.</summary>
public static class AbandonedRaid
{
    const string PreferenceKey = "UI_AbandonedRaid_LastTold";

    public static bool IsUntold =>
        Latest?.TimeStamp?.Time > (PlayerPrefsHelper.ReadDate(PreferenceKey) ?? DateTime.MinValue);

    static MetaBattleLog? Latest =>
        BattleLogs.Entries(attacks: true).Find(entry => entry.PierAttacked == MetaBattleLog.NoPier);

    public static void Tell(Action onClosed)
    {
        if (Latest is not { TimeStamp: { } time } raid)
        {
            onClosed();
            return;
        }

        var text = TextManager.Msg(
            "PVP_Abandoned_Body", ("<NAME>", raid.Name), ("<VALUE>", MenuMode_Helpers.FormatNumber(-raid.WinTrophy2)));
        MenuMode_Helpers.ShowMessage("PVP_Abandoned_Title", text, "PVP_Abandoned_Button", Close, Close);

        void Close()
        {
            PlayerPrefsHelper.WriteDate(PreferenceKey, time.Time);
            onClosed();
        }
    }
}
