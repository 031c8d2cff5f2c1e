namespace Dravon;

/// <summary>After purchases and at some levels, reminds a player whose profile no account has secured.</summary>
public sealed class ProfileSavedChecker : Script
{
    public enum InvokeContext { MadeAPurchase, LevelUp }

    const string TimestampKey = "SAVE_POPUP_TIMESTAMP";

    static readonly List<InvokeContext> PendingInvocations = [];

    static float initialDialogDelay;

    static ProfileSavedChecker() => GameLoop.OnReset(PendingInvocations.Clear);

    /// <summary>Of the local clock; 0 for never.</summary>
    public static long LastDialogTimeTicks
    {
        get => long.TryParse(Prefs.GetString(TimestampKey), out var ticks) ? Math.Max(ticks, 0) : 0;
        set
        {
            Prefs.Set(TimestampKey, $"{value}");
            Prefs.Save();
        }
    }

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public static void RegisterContextCheck(InvokeContext context)
    {
        initialDialogDelay = Tunables.SavePopupInitialDelay;
        PendingInvocations.Add(context);
    }

    public static void ResetShownRecently() => LastDialogTimeTicks = 0;

    public static bool ShownDialogRecently() =>
        LastDialogTimeTicks is > 0 and var ticks
        && TimeSpan.FromTicks(Clock.LocalNow.Ticks - ticks).TotalHours < Tunables.SavePopupIntervalHours;

    /// <summary>Whether a rise from one level to another passes one at which the player is reminded.</summary>
    public static bool RemindsBetween(int level, int targetLevel)
    {
        var first = Math.Min(level + 1, targetLevel);
        var reached = Enumerable.Range(first, targetLevel - first + 1);
        var (listed, increment) = (Tunables.SavePopupAtLevelUps, Tunables.SavePopupLevelIncrement);

        // At one level the player is asked something else.
        return listed is [.., var last] && !reached.Contains(Tunables.DoMarmitePromptAtLevel)
            && reached.Any(at => at <= last ? listed.Contains(at) : increment > 0 && (at - last) % increment == 0);
    }

    protected override void OnStarted()
    {
        EventManager.AddListener("OnShopPurchase", OnShopPurchase);
        EventManager.AddListener("OnLevelUp", OnLevelUp);
    }

    protected override void OnDestroyed()
    {
        if (!EventManager.ValidInstance)
            return;

        EventManager.RemoveListener("OnShopPurchase", OnShopPurchase);
        EventManager.RemoveListener("OnLevelUp", OnLevelUp);
    }

    protected override void OnStep()
    {
        if (PendingInvocations.Count > 0 && (initialDialogDelay -= Clock.Delta) <= 0)
            Unasked.Show(Unasked.Turn.Reminder, ShowNotSavedDialog, Tunables.SavePopupMainMenuDelay);
    }

    static void OnShopPurchase(object? source, EventArgs? args)
    {
        if (!Tunables.SavePopupAfterPurchase)
            return;

        ResetShownRecently();
        RegisterContextCheck(InvokeContext.MadeAPurchase);
    }

    static void OnLevelUp(object? source, EventArgs? args)
    {
        if (args is LevelUpEventArgs rise && RemindsBetween(rise.Level, rise.TargetLevel))
            RegisterContextCheck(InvokeContext.LevelUp);
    }

    static bool MustShowDialog(InvokeContext context) =>
        !ProfileManager.Instance.IsProfileSecured() && Tunables.SavePopupsEnabled
        && (context == InvokeContext.LevelUp ? Tunables.SavePopupAfterLevelUp : Tunables.SavePopupAfterPurchase);

    static void ShowNotSavedDialog()
    {
        var due = PendingInvocations.Exists(MustShowDialog);
        PendingInvocations.Clear();
        if (!due || ShownDialogRecently())
            return;

        TutorialEventManager.ResetNagInterval();
        LastDialogTimeTicks = Clock.LocalNow.Ticks;
        var accountIsTaken = QORVessaSocialHelper.Instance.IsUserAuthenticated
            && ProfileManager.Instance.GetProfilePermutationEnum()
                is ProfileManager.ProfilePermutationEnum.AuthAccountLinkedProfNotLinked
                or ProfileManager.ProfilePermutationEnum.AuthAccountLinkedProfLinkedToOther;
        var body = accountIsTaken ? "PROFILESTATUS_CannotLinkToAuthAcct_Android" : "SAVEPOPUP_Body_Android";
        MenuMode_Helpers.ShowMessage("SAVEPOPUP_Title", TextManager.Msg(body), "BTN_OK", RequestGooglePlayLogin, null);
    }

    static void RequestGooglePlayLogin()
    {
        if (QORVessaSocialHelper.Instance.Alive is { IsUserAuthenticated: false } services)
            services.SignIn(null, QORVessaSocialHelper.InitCallbackStage.AfterInitComplete, forceSignInPage: false);
    }
}
