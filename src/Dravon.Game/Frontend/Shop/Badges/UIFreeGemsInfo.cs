namespace Dravon;

/// <summary>The quest that gives a new captain gems for their first won raids: its rules, and its badge.</summary>
public sealed class UIFreeGemsInfo() : UIInfoBadge<UIFreeGemsInfo>("PF_HUD_IconGemSack")
{
    const string QuestID = "FF";
    const string PreferenceKey = "UI_FreeGemInfo_initialBattlesWon";

    CardsWatch cards;
    bool isComplete;

    public static int BattlesWon => ProfileManager.Instance.Commodity(Leaderboards.WonRaids);

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    protected override string Title =>
        TextManager.Msg("FREEGEMS_Dialog_Header", ("<VALUE>", MenuMode_Helpers.FormatNumber(GetRewardGems())));

    /// <summary>Only for a player who had won one raid at most when this was first asked.</summary>
    public static bool GetIsVisible()
    {
        if (PlayerPrefsHelper.ReadInt(PreferenceKey, -1) == -1)
            PlayerPrefsHelper.WriteInt(PreferenceKey, BattlesWon);

        return PlayerPrefsHelper.ReadInt(PreferenceKey) <= 1 && GetRewardGems() >= 1
            && Tunables.FreeGemsDurationInMinutes > 0 && !QuestManager.Instance.QuestCollected(QuestID);
    }

    public static int GetRewardGems() =>
        Pairs.TryParse(QuestManager.Instance.GetReward(QuestID)?.FirstOrDefault(), out var goods, out var amount)
        && goods == Commodities.Gem
            ? amount
            : 0;

    public static bool GetIsComplete() => BattlesWon >= Tunables.FreeGemsMissionWinsRequired;

    /// <summary>It never runs out: it begins again every so often, counted from the first login.</summary>
    public static TimeSpan GetTimeRemaining()
    {
        var cycle = Tunables.FreeGemsDurationInMinutes * 60L;
        var played = (long)(ProfileManager.Instance.GetProfile().FirstLogin?.SpanFromServer().TotalSeconds ?? 0);
        return TimeSpan.FromSeconds(cycle > 0 ? cycle - played % cycle : 0);
    }

    public static void CollectReward(ServerResponseDel? onComplete) =>
        ProfileManager.Instance.RequestQuestFinish(QuestID, onComplete);

    protected override void OnStep()
    {
        if (cards.Changes())
            isComplete = GetIsComplete();

        LoadDynamicModels();
        if (isComplete)
            ShowTime("FREEGEMS_Badge_Collect");
        else
            ShowTime("FREEGEMS_Badge_Time", GetTimeRemaining());
    }

    protected override void OnClickAction()
    {
        if (isComplete)
        {
            ModalShopDialog.InvokeAsync();
            return;
        }

        ModalFreeGemsDialog.InvokeAsync();
    }
}
