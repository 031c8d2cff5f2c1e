namespace Dravon;

// The requests between the order to attack and the mission. Each runs behind the wait dialog, and leaves it to its
// caller to show an error.
public static partial class MenuMode_Helpers
{
    public static void StartPVEMission(string missionUID, ServerResponseDel del) =>
        SendBehindWait(del, done => MissionManager.Instance.RequestStartMission(missionUID, done));

    public static void StartPVPMission(string missionUID, ServerResponseDel del) =>
        SendBehindWait(del, done => MissionManager.Instance.RequestStartPVPMission(missionUID, done));

    public static void ProceedPVEMission(string missionUID, ServerResponseDel del) =>
        SendBehindWait(del, done => MissionManager.Instance.RequestProceedMission(missionUID, done));

    public static void ProceedPVPMission(ServerResponseDel del) => SendBehindWait(del, PVPManager.Instance.NewPVPEnemy);

    public static void StartProceedPVEMission(string missionUID, ServerResponseDel del) =>
        SendBehindWait(del, done => MissionManager.Instance.RequestStartMission(missionUID, ProceedAfter(missionUID, done)));

    public static void StartProceedPVPMission(string missionUID, ServerResponseDel del) =>
        SendBehindWait(del, done => MissionManager.Instance.RequestStartPVPMission(missionUID, ProceedAfter(missionUID, done)));

    public static void StartRBaseMission(RBaseManager.RBaseResponseDel del)
    {
        var reply = new ServerWait();
        SendBehindWait(error => del(error, reply.Refused), Request);

        // Whether it was refused is known only at the moment of the reply.
        void Request(ServerResponseDel done) => ProfileManager.Instance.RequestRBaseAttackStart(reply.Done + done);
    }

    /// <summary>What it costs to look for another player's base.</summary>
    public static CommodityAmount GetPVPAttackCost() => MissionManager.Instance.FreePvPSpinActive
        ? CommodityAmount.Free
        : RaidRule.SearchPrice(
            LeaderboardUIManager.Instance.GetLeagueInfo(ProfileManager.Instance.PersonalLeague),
            MetaConstsManager.MetaConsts);

    public static int GetShieldSeconds()
    {
        var left = ProfileManager.Instance.Troops?.ShieldUntil?.SpanToServer() ?? TimeSpan.Zero;
        return (int)Math.Max(0, (left - RaidRule.ShieldMargin(MetaConstsManager.MetaConsts)).TotalSeconds);
    }

    public static string FormatShield(int seconds) =>
        seconds > 0 ? FormatTimeShort(TimeSpan.FromSeconds(seconds)) : TextManager.Msg("commodityPVPShield_None");

    /// <summary>Attacking ends the player's shield. Asks first if much of it is left.</summary>
    public static void PromptPlayerBeforePVPShieldLoss(Action? onContinue)
    {
        if (GetShieldSeconds() < Math.Max(1, MetaConstsManager.MetaConsts.PvpShieldWarningPromptTime))
            onContinue?.Invoke();
        else
            AskToConfirm(
                "PVPSHIELDWARNING_Title", "PVPSHIELDWARNING_Desc",
                "PVPSHIELDWARNING_ButtonText_Continue", "PVPSHIELDWARNING_ButtonText_Exit", () => onContinue?.Invoke());
    }

    /// <summary>Sends a request behind the wait dialog, and shows its error if it has one.</summary>
    public static void AskServer(Action<ServerResponseDel> request, Action? onSuccess = null, float spinnerDelay = -1) =>
        SendBehindWait(OrShowError(onSuccess), request, spinnerDelay);

    /// <summary>
    /// Sends one request after the other, and shows what they were for. It ends at the first error, and when the player
    /// has gone on meanwhile.
    /// </summary>
    public static Steps AskInTurn(List<Action<ServerResponseDel>> requests, Func<bool> isWanted, Action show)
    {
        foreach (var request in requests)
        {
            var reply = new ServerWait();
            SendBehindWait(reply.Done, request);
            yield return reply;
            if (reply.Failed)
                ServerErrorHandler.ProcessServerError();
            if (reply.Failed || !isWanted())
                yield break;
        }

        if (isWanted())
            show();
    }

    /// <summary>Plays a clip. Watched to its end, it earns what the request asks for.</summary>
    public static void PlayClipFor(string zone, Action<ServerResponseDel> request)
    {
        var menu = MenuController.Instance;
        menu.PlayUIAdMovie(zone, request, result => menu.ShowUIAdFailureDialog(zone, result));
    }

    /// <summary>A callback that goes on after success, and shows the server's error otherwise.</summary>
    public static ServerResponseDel OrShowError(Action? onSuccess) => error =>
    {
        if (error)
            ServerErrorHandler.ProcessServerError();
        else
            onSuccess?.Invoke();
    };

    /// <summary>A message with one button.</summary>
    /// <param name="onClosed">Runs whichever way it is closed.</param>
    public static void ShowNotice(string titleKey, string bodyKey, string buttonKey, Action? onClosed = null) =>
        ShowMessage(titleKey, TextManager.Msg(bodyKey), buttonKey, onClosed, onClosed);

    /// <param name="onNo">Also hears the closing of the box.</param>
    /// <inheritdoc cref="ModalGenericDialog.SetActionHandler" path="/param[@name='grave']"/>
    public static void AskToConfirm(
        string titleKey, string bodyKey, string yesKey, string noKey, Action onYes, Action? onNo = null,
        bool grave = false)
    {
        if (ModalGenericDialog.FetchDialog().Alive is not { } box)
            return;

        box.SetActionHandler(_ => onYes(), grave: grave);
        box.SetAction2Handler(_ => onNo?.Invoke());
        box.SetCloseHandler(_ => onNo?.Invoke());
        box.InvokeDialog(
            TextManager.Msg(titleKey), TextManager.Msg(bodyKey), TextManager.Msg(yesKey), TextManager.Msg(noKey), cards: null);
    }

    /// <inheritdoc cref="ModalGenericDialog.SetActionHandler" path="/param[@name='grave']"/>
    public static void ShowMessage(
        string titleKey, string body, string buttonKey, Action? onButton, Action? onClose, bool grave = false)
    {
        if (ModalGenericDialog.FetchDialog().Alive is not { } box)
            return;

        box.SetActionHandler(_ => onButton?.Invoke(), grave: grave);
        box.SetCloseHandler(_ => onClose?.Invoke());
        box.InvokeDialog(TextManager.Msg(titleKey), body, TextManager.Msg(buttonKey));
    }

    public static void InviteToCartel(MetaID playerID) => CartelHelpers.Ask(
        done => ProfileManager.Instance.RequestCartelInviteMember(playerID, "", done),
        () => ShowNotice(
            "CHAT_PopUpMenu_InviteToJoinCartel_Title", "CHAT_PopUpMenu_InviteToJoinCartel_Prompt",
            "CHAT_PopUpMenu_InviteToJoinCartel_ButtonText"));

    /// <summary>The start has been answered, and the wait dialog stays for the rest.</summary>
    static ServerResponseDel ProceedAfter(string missionUID, ServerResponseDel done) => error =>
    {
        if (error)
            done(true);
        else
            MissionManager.Instance.RequestProceedMission(missionUID, done);
    };

    public static void SendBehindWait(ServerResponseDel del, Action<ServerResponseDel> request, float spinnerDelay = -1) =>
        MenuController.Instance.StartCoroutine(Send_Async(del, request, spinnerDelay));

    static Steps Send_Async(ServerResponseDel del, Action<ServerResponseDel> request, float spinnerDelay)
    {
        UIHelper.ShowServerWaitDialog(spinnerDelay);
        var reply = new ServerWait();
        request(reply.Done);
        yield return reply;
        UIHelper.DismissServerWaitDialog();
        del(reply.Failed);
    }
}
