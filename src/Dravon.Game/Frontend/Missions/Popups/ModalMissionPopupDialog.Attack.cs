namespace Dravon;

// The attack button: a price, the reason why not, or a call for the cartel's help.
public abstract partial class ModalMissionPopupDialog
{
    const string PrefKeyCartelHelpLastRequested = "ModalMissionPopupDialogCartelHelpLastRequested";
    const int LeastVIPLevel = 6;

    static bool MayAskForHelp =>
        PlayerPrefsHelper.ReadDate(PrefKeyCartelHelpLastRequested) is not { } last
        || (Profile.GetServerTime() - last).TotalHours > Tunables.ChatCartelDelayBetweenHelpRequests;

    void PopulateAttackButton()
    {
        var stat = Stat;
        var heading = TextManager.Msg("MISSIONPOPUP_Attack_ButtonTitle");
        var isRaid = MissionData.IsRaidMissionBossHealth;
        VIPManager.Instance.GetPlayerVIPStatus(out var vipLevel);

        var enabled = false;
        if (Tunables.MissionUID_VIP.Contains(MissionUID) && vipLevel < LeastVIPLevel)
        {
            ButtonAttack.PopulateForAllText(heading, TextManager.Msg("MODALMISSIONDIALOG_VIPLocked"));
        }
        else if (MissionData.MayAttack(ViewedStage, stat))
        {
            var cost = MissionUID == Tunables.MissionUID_pvpEnemy
                ? MenuMode_Helpers.GetPVPAttackCost()
                : (ViewedStage.PlayCost(stat) ?? []).FirstOrDefault(CommodityAmount.Free);
            ButtonAttack.SetClickHandler(OnClickAttack);
            ButtonAttack.PopulateForCommodity(cost, heading);
            enabled = MissionViewStage == stat.Stage;
        }
        else if (isRaid)
        {
            ButtonAttack.SetClickHandler(OnClickRequestHelp);
            var mayAsk = MayAskForHelp;
            ButtonAttack.PopulateForText(TextManager.Msg(
                mayAsk ? "MODALMISSIONDIALOG_RequestHelp" : "MODALMISSIONDIALOG_RequestHelp_Sent"));
            enabled = mayAsk && !MissionData.IsBossDefeated(stat);
        }
        else
        {
            ButtonAttack.PopulateForAllText(heading, new MissionRequirementSet(ViewedStage.SquadReq).GetMissionButtonText());
        }

        ButtonAttack.EnableButton(enabled, autoColourText: false);
    }

    void OnClickRequestHelp(UIControl control)
    {
        ButtonAttack.EnableButton(false, autoColourText: false);
        ChatHelpers.PostCartelMissionHelpMessage(MissionData, onPosted: () =>
        {
            PlayerPrefsHelper.WriteDate(PrefKeyCartelHelpLastRequested, Profile.GetServerTime());
            PopulateAttackButton();
        });
    }
}
