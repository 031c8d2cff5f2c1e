namespace Dravon;

// Clips that the player watches for a reward.
public sealed partial class MenuController
{
    public enum UIAdMovieResult { Success, Failure, QuantityBlocked, RewardFailure }

    static bool VideosAreOn =>
        MetaConstsManager.MetaConsts.EnableVideoAd
        && (!DeviceSettings.UseSmallMemoryModel || MetaConstsManager.MetaConsts.EnableVideoAd_512);

    static DateTime Today => RewardManager.QuantiseToDay(ProfileManager.Instance.GetServerTime());

    /// <summary>Whether a screen should show its button for a clip.</summary>
    public bool VideoAdEnabled() => GetMode() != MenuModes.VIP && VideosAreOn;

    public bool VideoAdAvailable() => VideosAreOn && QORAdManager.Instance.IsVideoAvailable("");

    public bool GetCanViewUIAdMovie(string zone, out UIAdMovieResult reason)
    {
        reason = TimerCardOf(zone) switch
        {
            null => UIAdMovieResult.Success,
            var card when card.Value + card.ValueStore < 1 => UIAdMovieResult.Failure,
            { TimeStamps: [{ } stamp], AssignedAmmos: [<= 0, ..] } when stamp.Time == Today =>
                UIAdMovieResult.QuantityBlocked,
            _ => UIAdMovieResult.Success,
        };
        return reason == UIAdMovieResult.Success;
    }

    /// <summary>The screen and its tune stay, but no control answers until the clip is over.</summary>
    /// <param name="request">Asks for the reward. The thanks promise it, and the player may leave right there.</param>
    /// <param name="done">
    /// Runs once, when the thanks are closed and the request is answered; a server's error is shown instead.
    /// <see cref="ShowUIAdFailureDialog"/> explains.
    /// </param>
    public void PlayUIAdMovie(string zone, Action<ServerResponseDel> request, Action<UIAdMovieResult> done) =>
        StartCoroutine(PlayUIAdMovie_Async(zone, request, done));

    Steps PlayUIAdMovie_Async(string zone, Action<ServerResponseDel> request, Action<UIAdMovieResult> done)
    {
        if (!GetCanViewUIAdMovie(zone, out var reason))
        {
            done(reason);
            yield break;
        }

        using var hold = new ControlHold().Take();
        bool? shown = null;
        var reply = new ServerWait();
        QORAdManager.OnVideoFinished = toTheEnd =>
        {
            shown = toTheEnd;
            if (toTheEnd)
                request(reply.Done);
        };
        var tunables = MetaConstsManager.MetaConsts;
        var dump = DeviceSettings.UseSmallMemoryModel
            ? tunables.DumpResourcesVideoAd_512
            : tunables.DumpResourcesVideoAd_1Gb;

        if (dump)
            DumpResources();

        if (!QORAdManager.Instance.ShowVideoAd(zone))
            shown = false;

        while (shown == null || Window.Asking)
        {
            GameFlowController.ResetInactivityTimeOut();
            yield return Wait.Frame;
        }

        if (dump)
            RestoreResources();

        QORAdManager.OnVideoFinished = null;
        if (shown == true && reply.Holds)
        {
            UIHelper.ShowServerWaitDialog(0);
            yield return reply;
            UIHelper.DismissServerWaitDialog();
        }

        hold.GiveBack(); // an explanation takes the touches from here on
        if (reply.Failed)
            ServerErrorHandler.ProcessServerError();
        else
            done(shown != true ? UIAdMovieResult.Failure
                : reply.Refused ? UIAdMovieResult.RewardFailure : UIAdMovieResult.Success);
    }

    public void ShowUIAdFailureDialog(string zone, UIAdMovieResult result, Layers layer = Layers.User_UIBluescreen)
    {
        if (result == UIAdMovieResult.Success || ModalGenericDialog.FetchDialog().Alive is not { } box)
            return;

        var key = result == UIAdMovieResult.RewardFailure ? "ADPLAY_RewardFailure" : $"ADPLAY_View{result}";
        var secondsShown = SecondsToRenewal(zone);
        box.SetActionHandler(null);
        box.SetCloseHandler(null);
        box.InvokeDialog(
            TextManager.Msg($"{key}_Title"), Description(), TextManager.Msg($"{key}_ButtonText"), cards: null, layer);
        if (result != UIAdMovieResult.QuantityBlocked)
            return;

        box.SetUserUpdateDelegate(() =>
        {
            var before = secondsShown;
            secondsShown = SecondsToRenewal(zone);
            if (secondsShown == 0)
                box.DoAndroidBackButton();
            else if (secondsShown != before)
                box.SetBodyText(Description());
        });

        string Description() => TextManager.Msg(
            $"{key}_Desc", ("<VALUE>", MenuMode_Helpers.FormatTimeShort(TimeSpan.FromSeconds(secondsShown))));
    }

    /// <returns>Null for a zone without a limit, and while the server has given the player no such card.</returns>
    static MetaCard? TimerCardOf(string zone) => zone switch
    {
        MenuMode_Helpers.AdZoneIDCoolDown => Commodities.CooldownClip,
        MenuMode_Helpers.AdZoneIDGemShop => Commodities.GemClip,
        MenuMode_Helpers.AdZoneIDResourceBoost => Commodities.LootClip,
        MenuMode_Helpers.AdZoneIDSpeedBuild => Commodities.SpeedUpClip,
        MenuMode_Helpers.AdZoneIDXP => Commodities.XPClip,
        MenuMode_Helpers.AdZonePvPVipSpin => Commodities.SearchClip,
        _ => null,
    } is { } id ? ProfileManager.Instance.FindCard(id) : null;

    int SecondsToRenewal(string zone) =>
        !GetCanViewUIAdMovie(zone, out var reason) && reason == UIAdMovieResult.QuantityBlocked
            ? (int)(Today.AddDays(1) - ProfileManager.Instance.GetServerTime()).TotalSeconds
            : 0;
}
