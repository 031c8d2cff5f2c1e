namespace Dravon;

// What the guides say or ask once in a profile's life, when its subject comes up.
public partial class TutorialDialog
{
    const int NativeQuestion = 1;
    const float ShopDialogDepth = 29, ShopCharactersDepth = 30;

    static bool CanAskForNotifications =>
        QORNotificationManager.Instance.Alive?.CanShowAskPermissionNativeDialog(NativeQuestion) == true;

    public static void DoPierSelectEarly() => TellIfDue(Lesson.PierSelectEarly, "PierSelectEarly");

    public static void DoFirstRaiseLand() => TellIfDue(Lesson.FirstRaiseLand, "FirstRaiseLand");

    public static void DoPVPShipUnlocked() => TellIfDue(Lesson.PvPUnlocked, "PVPShipUnlocked", delay: 2);

    public static void DoFirstVIP() => TellIfDue(Lesson.FirstVIP, "FirstVIP");

    public static bool DoFreeGems() =>
        Lesson.FreeGems.IsDue && UIFreeGemsInfo.GetIsComplete() && UIFreeGemsInfo.GetIsVisible()
        && Tell(Lesson.FreeGems, "FreeGems");

    /// <summary>The shop has opened, and the guide must be drawn over it.</summary>
    public static void DoFreeGems2()
    {
        if (Dialog.Alive is not { } dialog || MenuController.UIBluescreenCamera.Alive is not { } bluescreen)
            return;

        dialog.Bind();
        var characters = dialog.uiOnboardingCharsCamera;
        var oldDepths = (bluescreen.Depth, characters.Depth);
        (bluescreen.Depth, characters.Depth) = (ShopDialogDepth, ShopCharactersDepth);
        Tell("FreeGems2", () => (bluescreen.Depth, characters.Depth) = oldDepths);
    }

    /// <summary>Offers notifications to a player who has not been asked about them yet. The first answer holds.</summary>
    public static bool DoPushRequests() =>
        Lesson.PushRequests.IsDue
        && (CanAskForNotifications ? Tell("PushRequests", AskForNotificationsNatively) : GiveUp(Lesson.PushRequests));

    /// <summary>It is asked once, whatever the answer.</summary>
    public static bool DoRateGame()
    {
        if (!Lesson.RateGame.IsDue)
            return false;

        OpenTutorialConversation(
            "TUTORIALDIALOG_RateGame", yesMsg: "TUTORIALDIALOG_Love", noMsg: "TUTORIALDIALOG_Hate",
            yesAction: DoLoveGame, noAction: DoHateGame);
        Lesson.RateGame.Learn();
        return true;
    }

    static void TellIfDue(Lesson lesson, string topic, Action? onFinish = null, float delay = UsualDelay)
    {
        if (!lesson.IsDue)
            return;

        Tell(topic, onFinish, delay);
        lesson.Learn();
    }

    static bool Ask(string topic, Action onYes)
    {
        OpenTutorialConversation(
            $"TUTORIALDIALOG_{topic}", yesMsg: "TUTORIALDIALOG_Yes", noMsg: "TUTORIALDIALOG_No",
            yesAction: onYes, noAction: () => CloseTutorialDialog(null));
        return true;
    }

    static void AskForNotificationsNatively()
    {
        if (CanAskForNotifications)
            QORNotificationManager.Instance.ShowAskPermissionNativeDialog(NativeQuestion);
    }

    static void DoLoveGame() => Ask("RateGame_Love", GoRateGame);

    static void DoHateGame() => Ask("RateGame_Hate", GoFeedback);

    /// <summary>There is no store to send the player to.</summary>
    static void GoRateGame() => Window.Ask(
        TextManager.Msg("RATEGAME_Thanks_Title"), TextManager.Msg("RATEGAME_Thanks_Body"), [TextManager.Msg("BTN_OK")],
        _ => { });

    static void GoFeedback()
    {
        var send = TextManager.Msg("BTN_OK");
        Window.AskForText(TextManager.Msg("RATEGAME_Feedback_Title"), "", [TextManager.Msg("BTN_Cancel"), send], (button, text) =>
        {
            if (button == send)
                GetFeedbackText(text);
        });
    }

    static void GetFeedbackText(string text) => AnalyticsDataManager.Instance.MarmiteTest(lovedIt: false, text);
}
