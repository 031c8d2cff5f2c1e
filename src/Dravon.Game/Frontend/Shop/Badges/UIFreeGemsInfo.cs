/*
 * Holds the rules of the free gems quest and draws its badge. Progress is the profile's count of
 * won raids against a tunable number, and the reward is read from the quest itself. The static
 * methods also serve other classes: the card pack badge gives way while GetIsVisible is true.
 */
namespace Dravon;

/// <summary>The quest that gives a new captain gems for their first won raids: its rules, and its badge.</summary>
public sealed class UIFreeGemsInfo() : UIInfoBadge<UIFreeGemsInfo>("PF_HUD_IconGemSack")
{
    const string QuestID = "FF";
    const string PreferenceKey = "UI_FreeGemInfo_initialBattlesWon";

    CardsWatch cards;

    public static int BattlesWon => ProfileManager.Instance.Commodity(Leaderboards.WonRaids);

    public static string Progress => $"{BattlesWon}/{Tunables.FreeGemsMissionWinsRequired}";

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    protected override string Title =>
        TextManager.Msg("FREEGEMS_Dialog_Header", ("<VALUE>", MenuMode_Helpers.FormatNumber(GetRewardGems())));

    /// <summary>Only for a player who had won one raid at most when this was first asked.</summary>
    public static bool GetIsVisible()
    {
        // Minus one stands for "not stored yet", so only the first call stores the count. Someone
        // first seen with 5 wins fails the test below, while one who starts at 0 still passes it
        // after winning 5.
        if (PlayerPrefsHelper.ReadInt(PreferenceKey, -1) == -1)
            PlayerPrefsHelper.WriteInt(PreferenceKey, BattlesWon);

        return PlayerPrefsHelper.ReadInt(PreferenceKey) <= 1 && GetRewardGems() >= 1
            && !QuestManager.Instance.QuestCollected(QuestID);
    }

    /// <summary>
    /// Only the first entry of the reward counts. No reward, an unreadable entry or other goods
    /// give 0, which also hides the badge.
    /// </summary>
    public static int GetRewardGems() =>
        Pairs.TryParse(QuestManager.Instance.GetReward(QuestID)?.FirstOrDefault(), out var goods, out var amount)
        && goods == Commodities.Gem
            ? amount
            : 0;

    public static bool GetIsComplete() => BattlesWon >= Tunables.FreeGemsMissionWinsRequired;

    public static void CollectReward(ServerResponseDel? onComplete) =>
        ProfileManager.Instance.RequestQuestFinish(QuestID, onComplete);

    protected override void OnStep()
    {
        LoadDynamicModels();
        if (cards.Changes())
            Show(GetIsComplete() ? TextManager.Msg("FREEGEMS_Badge_Collect") : Progress);
    }

    protected override void OnClickAction()
    {
        if (GetIsComplete())
        {
            ModalShopDialog.InvokeAsync();
            return;
        }

        ModalFreeGemsDialog.InvokeAsync();
    }
}
