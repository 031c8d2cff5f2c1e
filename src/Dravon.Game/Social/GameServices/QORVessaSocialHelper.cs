/*
 * Signs the player in at the platform's game services and reports when the account changes. SignIn
 * and TrySilentSignIn both go through BeginSignIn, which queues the callback and runs InitAsync;
 * that asks the platform, waits for an answer or a timeout, and ends in OnSignInComplete, which
 * empties the queue and answers it. Independently, OnStep compares the platform's player with the
 * account last reported and calls the user listeners, but only while no sign-in runs. No sign-in
 * gets past its first wait before OnStarted has run.
 */
namespace Dravon;

/// <summary>The game's one gateway to the platform's game services: account, scores and achievements.</summary>
public sealed partial class QORVessaSocialHelper : MonoSingleton<QORVessaSocialHelper>
{
    /// <summary>
    /// The first stage answers before the achievements are loaded, the second after. A failure, or
    /// a player who is already known, is answered at once under either.
    /// </summary>
    public enum InitCallbackStage { AfterUserAuthenticate, AfterInitComplete }

    [Flags]
    public enum GooglePlayFeatures { None = 0, Leaderboards = 1, Achievements = 2 }

    public delegate void LoginDelegate(bool isAuthenticated, bool authTimeout, string authID);

    public delegate void UserChangedDelegate(string authID, string socialPlatform);

    const string Tag = "[QORVessaSocialHelper]", AutoSignInKey = "AppShouldAutoSignIn";
    const string ActivePlatform = "G";
    const float TimeoutSeconds = 35;

    /// <summary>The platform needs a moment after a sign-in before it knows its user.</summary>
    const int SettlingFrames = 16;

    public GooglePlayFeatures Features = GooglePlayFeatures.Leaderboards | GooglePlayFeatures.Achievements;

    /// <summary>One for each sign-in that has not been answered, null where nobody listens.</summary>
    readonly List<LoginDelegate?> userLoginDelegates = [];

    /// <summary>
    /// The first is what callbacks receive, the second what the listeners were last told. SignOut
    /// empties only the first, so OnStep can still notice that the platform's player has gone.
    /// </summary>
    string authID = "", lastKnownAuthID = "";
    UserChangedDelegate? userChangedListeners;
    bool singletonReady, isFirstTimeSignIn = true;

    /// <summary>Whether the player wants to be signed in without being asked.</summary>
    public bool AppShouldAutoSignIn
    {
        // With nothing stored yet the answer is yes.
        get => Prefs.GetInt(AutoSignInKey, 1) != 0;
        set => Prefs.Set(AutoSignInKey, value ? 1 : 0);
    }

    public bool UsesLeaderboards => Features.HasFlag(GooglePlayFeatures.Leaderboards);

    public bool UsesAchievements => Features.HasFlag(GooglePlayFeatures.Achievements);

    public bool IsSigningIn { get; private set; }

    /// <summary>False while a sign-in runs, also inside its callback.</summary>
    public bool IsUserAuthenticated => !IsSigningIn && Platform.Player != null;

    /// <summary>
    /// The component is kept between calls and fetched again once the kept one is no longer alive.
    /// </summary>
    public GameServicesClient Platform => field = field.Alive ?? Host.GetOrAdd<GameServicesClient>();

    /// <summary>In this run nobody has been asked to sign in, and nobody has done so.</summary>
    public bool IsFirstTimeSignIn() => isFirstTimeSignIn;

    public bool CanSilentSignIn() => true;

    /// <summary>Empty while nobody is signed in.</summary>
    public string GetUserID() => IsUserAuthenticated ? authID : "";

    /// <summary>Sign-ins that overlap all get the answer of the first that ends.</summary>
    public void SignIn(LoginDelegate? del, InitCallbackStage callbackAtStage, bool forceSignInPage) =>
        BeginSignIn(del, callbackAtStage, silent: false);

    /// <summary>The platform shows nothing, and a failure is not taken for the player's wish.</summary>
    public void TrySilentSignIn(LoginDelegate? del, InitCallbackStage callbackAtStage, bool forceSignInPage) =>
        BeginSignIn(del, callbackAtStage, silent: true);

    public void SignOut()
    {
        Platform.SignOut();
        (authID, AppShouldAutoSignIn) = ("", false);
    }

    public void AddUserChangedListener(UserChangedDelegate del) => userChangedListeners += del;

    public void RemoveUserChangedListener(UserChangedDelegate del) => userChangedListeners -= del;

    protected override void OnStarted() => singletonReady = true;

    protected override void OnStep()
    {
        // No player counts as the empty id, so a sign-out is a change too. A change during a
        // sign-in is not lost: the ids still differ in the first step after it.
        var id = Platform.Player?.Id ?? "";
        if (IsSigningIn || id == lastKnownAuthID)
            return;

        Log.Info(
            $"{Tag} User Changed: authenticated= {IsUserAuthenticated} old={Hidden(lastKnownAuthID)} new={Hidden(id)}");
        authID = lastKnownAuthID = id;
        if (IsUserAuthenticated)
            AppShouldAutoSignIn = true;
        userChangedListeners?.Invoke(id, ActivePlatform);

        static string Hidden(string account) => account.Length == 0 ? "" : "<HIDDEN>";
    }

    static Wait UntilOrTimeout(Func<bool> done)
    {
        // Unscaled time, so that a slowed or halted game clock does not stretch the limit. The
        // wait does not tell which of the two ended it; the caller has to look.
        var deadline = Clock.UnscaledNow + TimeoutSeconds;
        return Wait.While(() => !done() && Clock.UnscaledNow <= deadline);
    }

    void BeginSignIn(LoginDelegate? del, InitCallbackStage callbackAtStage, bool silent)
    {
        IsSigningIn = true;
        // An interactive attempt clears the flag whatever comes of it, a silent one only when the
        // platform answers yes.
        isFirstTimeSignIn &= silent;
        // Null is queued as well, because OnSignInComplete goes by the number of entries to tell
        // whether another sign-in has begun.
        userLoginDelegates.Add(del);
        Run(InitAsync(callbackAtStage, silent));
    }

    Steps InitAsync(InitCallbackStage callbackAtStage, bool silent)
    {
        yield return Wait.While(() => !singletonReady);
        if (Platform.Player is { } known)
        {
            (AppShouldAutoSignIn, authID) = (true, known.Id);
            OnSignInComplete(isAuthenticated: true, authTimeout: false);
            yield break;
        }

        // Still null after the wait means a timeout, false means that the platform said no.
        bool? success = null;
        Platform.SignIn(answer => success = answer);
        yield return UntilOrTimeout(() => success != null);
        if (success != true)
        {
            if (success == null)
                Log.Warn($"{Tag} User Authentication forced timeout");
            Log.Info($"{Tag} User Authentication failed");
            // A failed interactive attempt turns the wish off; a failed silent one leaves it as it
            // was.
            AppShouldAutoSignIn &= silent;
            authID = "";
            OnSignInComplete(isAuthenticated: false, authTimeout: success == null);
            yield break;
        }

        (AppShouldAutoSignIn, isFirstTimeSignIn) = (true, false);
        for (var frame = 0; frame < SettlingFrames; frame++)
            yield return Wait.Frame;

        authID = Platform.Player?.Id ?? "";
        if (callbackAtStage == InitCallbackStage.AfterUserAuthenticate)
            OnSignInComplete(isAuthenticated: true, authTimeout: false);

        if (UsesAchievements)
        {
            var loaded = false;
            LoadAchievements(list =>
            {
                ProcessLoadedAchievements(list);
                loaded = true;
            });
            // Achievements that do not arrive hold up the later callback by 35 seconds at most,
            // and it still reports success.
            yield return UntilOrTimeout(() => loaded);
        }

        if (callbackAtStage == InitCallbackStage.AfterInitComplete)
            OnSignInComplete(isAuthenticated: true, authTimeout: false);
    }

    void OnSignInComplete(bool isAuthenticated, bool authTimeout)
    {
        // A callback may begin the next sign-in.
        LoginDelegate?[] waiting = [.. userLoginDelegates];
        userLoginDelegates.Clear();
        try
        {
            foreach (var del in waiting)
                del?.Invoke(isAuthenticated, authTimeout, authID);
        }
        finally
        {
            // Done in a finally, or a callback that throws would leave the flag set and OnStep
            // silent.
            IsSigningIn = userLoginDelegates.Count > 0;
        }
    }
}
