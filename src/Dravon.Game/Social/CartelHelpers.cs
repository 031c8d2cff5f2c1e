namespace Dravon;

/// <summary>What screens ask about cartels, and the requests that keep the player's own fresh.</summary>
public static class CartelHelpers
{
    static ProfileManager Profile => ProfileManager.Instance;

    /// <summary>For those who may not join any yet.</summary>
    public static string LockedText => TextManager.Msg(
        "CHAT_CartelLocked_Level", ("<LEVEL>", MenuMode_Helpers.FormatNumber(MinHeroLevel)));

    static int MinHeroLevel => MetaConstsManager.MetaConsts.CartelMinHeroLevel;

    public static bool GetIsPlayerCartelValid() => Profile.Rules.InCartel;

    public static bool GetIsPlayerCartel(MetaID? cartelID) =>
        GetIsPlayerCartelValid() && cartelID == Profile.GetProfile().CartelUID;

    public static bool GetCanViewCartel(MetaID? viewedCartelUID) => viewedCartelUID is { Valid: true };

    public static bool CanJoinCartel() => HeroCardDefinition.GetHeroCardDefinition()?.Level >= MinHeroLevel;

    public static bool CanJoinCartel(int totalXP) => MenuMode_Helpers.GetXPProgressAsLevel(totalXP) >= MinHeroLevel;

    public static bool CanJoinCartel(MetaCard[]? cards) => HeroLevel(cards) >= MinHeroLevel;

    public static bool CheckCartelJoinCriteria(int trophies, MetaCartel cartel) => trophies >= cartel.MinTrophies;

    /// <summary>Members of other cartels may be invited whatever their level.</summary>
    public static bool GetCanInvitePlayerToCartelByLevel(MetaID? viewedCartelUID, int viewedLevel) =>
        GetIsPlayerCartelValid()
        && (viewedCartelUID is { Valid: true } ? !GetIsPlayerCartel(viewedCartelUID) : viewedLevel >= MinHeroLevel);

    public static bool GetCanInvitePlayerToCartelByXP(MetaID? viewedCartelUID, long viewedXP) =>
        GetCanInvitePlayerToCartelByLevel(viewedCartelUID, MenuMode_Helpers.GetXPProgressAsLevel(viewedXP));

    public static bool GetCanInvitePlayerToCartelByCards(MetaID? viewedCartelUID, MetaCard[]? viewedCards) =>
        HeroLevel(viewedCards) is { } level && GetCanInvitePlayerToCartelByLevel(viewedCartelUID, level);

    /// <summary>Those that are easiest to join come first, and among equals the fuller.</summary>
    public static int Compare(MetaCartel x, MetaCartel y) =>
        (x.Access, x.MinTrophies, y.NumMembers).CompareTo((y.Access, y.MinTrophies, x.NumMembers));

    /// <summary>Fetches the player's cartel and standing in it, and shows the error of either.</summary>
    public static Steps RequestCartelData_Async()
    {
        foreach (var request in OwnCartelRequests())
        {
            var reply = new ServerWait();
            request(reply.Done);
            yield return reply;
            if (reply.Failed)
                ServerErrorHandler.ProcessServerError();
        }
    }

    /// <summary>The same for a caller who sees to the error. Without a cartel it answers at once.</summary>
    public static Steps RequestCartelData_Async(ServerResponseDel? del)
    {
        foreach (var request in OwnCartelRequests())
        {
            var reply = new ServerWait();
            request(reply.Done);
            yield return reply;
            if (reply.Failed)
            {
                del?.Invoke(true);
                yield break;
            }
        }

        del?.Invoke(false);
    }

    /// <summary>The player has joined or left: forgets the old cartel, fetches the new one, flies its flag.</summary>
    public static void OnCartelChanged(Action? callback)
    {
        RenewCaches();
        ProfileManager.Instance.ForgetCartelOverviews();
        IslandManager.Instance.ReleaseUIIsland();
        MenuController.Instance.StartCoroutine(RefreshDataOnCartelChange_Async(callback));
    }

    public static Steps RefreshDataOnCartelChange_Async(Action? callback)
    {
        var menu = MenuController.Instance;
        UIHelper.ShowServerWaitDialog();
        yield return menu.StartCoroutine(RequestCartelData_Async());

        RenewCaches();
        if (GetIsPlayerCartelValid())
            EndJoinTutorial();
        UIHelper.DismissServerWaitDialog(); // before the island's own, which it would take along
        if (MenuController.GetMode() == MenuModes.MainMenu)
            menu.RawLogicMode<MenuMode_MainMenu>()?.BeginCreateIsland();

        callback?.Invoke();
    }

    /// <summary>Tells the player why the server has said no. Ask at the moment of the reply.</summary>
    /// <returns>False if it has not.</returns>
    public static bool JoinClanGracefulFailed()
    {
        var server = ServerDataManager.Instance;
        if (server.GetErrorType() != ServerErrorType.GracefulFail)
            return false;

        switch (server.GetErrorString())
        {
            case "":
                break;
            case CartelRules.AlreadyInCartel:
                MenuMode_Helpers.ShowNotice(
                    "INBOX_CartelInvite_MustLeaveCartel_Title", "INBOX_CartelInvite_MustLeaveCartel_Prompt",
                    "INBOX_CartelInvite_MustLeaveCartel_ButtonText");
                break;
            case CartelRules.RequiresInvite:
                ShowNotice("CARTEL_RequiresInvite");
                break;
            case CartelRules.IsFull:
                ShowNotice("CARTEL_IsFull");
                break;
            default:
                ShowNotice("CARTEL_GenericError");
                break;
        }

        return true;
    }

    /// <summary>Sends a command behind the wait dialog. An error or a refusal is shown, and is no success.</summary>
    /// <param name="onRefused">What the screen shows is out of date, or it would not have offered the command.</param>
    internal static void Ask(Action<ServerResponseDel> request, Action onSuccess, Action? onRefused = null)
    {
        UIHelper.ShowServerWaitDialog();
        request(error =>
        {
            UIHelper.DismissServerWaitDialog();
            if (error)
                ServerErrorHandler.ProcessServerError();
            else if (!JoinClanGracefulFailed())
                onSuccess();
            else
                onRefused?.Invoke();
        });
    }

    /// <param name="keys">What the keys of title, message and button begin with.</param>
    internal static void ShowNotice(string keys) =>
        MenuMode_Helpers.ShowNotice($"{keys}_Title", $"{keys}_Message", $"{keys}_ButtonText");

    /// <summary>"12/30" in the words of the key.</summary>
    internal static string FormatMembers(string key, int members) => TextManager.Msg(
        key, ("<VALUE>", MenuMode_Helpers.FormatNumber(members)),
        ("<MAX>", MenuMode_Helpers.FormatNumber(MetaConstsManager.MetaConsts.CartelMaxMembers)));

    /// <summary>An invented cartel has the key of a text, until a member writes another.</summary>
    internal static string MottoOf(MetaCartel cartel) => TextManager.MsgOrText($"{cartel.Motto}");

    /// <summary>Whichever way the player has joined: the hand need not lead there any more.</summary>
    internal static void EndJoinTutorial()
    {
        if (Lesson.JoinCartel.IsCurrent)
            TutorialDialog.DoJoinedCartel();
    }

    static Action<ServerResponseDel>[] OwnCartelRequests() => GetIsPlayerCartelValid()
        ? [done => Profile.RequestCartelData(Profile.GetProfile().CartelUID!, done), Profile.RequestCartelMember]
        : [];

    static int? HeroLevel(MetaCard[]? cards) => cards?
        .Select(card => CardDefinitionManager.Instance.CardDefinition<HeroCardDefinition>(card.FID))
        .FirstOrDefault(hero => hero != null)?.Level;

    static void RenewCaches()
    {
        CartelDataManager.Instance.DropCachedMemberLists();
        CartelDataManager.Instance.CacheCartelDataAsPlayers();
    }
}
