using static Dravon.Cards.MetaCartelPermitIndex;

namespace Dravon;

/// <summary>Shows the cartel that the profile holds: its details, its members, and the way in or out.</summary>
public sealed partial class CartelViewUI
{
    const string PlayerPrefLastJoinRequestID = ChatInboxManager.PreferenceKeyLastJoinRequest;

    XUIHeaderStrip headerStrip = null!;
    XUIButton buttonAction = new(), buttonSettings = new(), buttonSort = new();
    UIImage uiImageClanMinTrophy = null!, uiImageClanTrophies = null!;
    UISystemText uiSystemTextMotto = null!;
    UITextBlock uiTextBlockTrophies = null!, uiTextBlockMembers = null!, uiTextBlockRequiredTrophy = null!;
    bool fadeInDetails;

    /// <summary>Counts the loads, so that one which the screen has outlived shows nothing.</summary>
    int loadRun;

    static ProfileManager Profile => ProfileManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    static bool IsOwnCartel => CartelHelpers.GetIsPlayerCartel(Profile.CartelData?.InternalID);

    static MetaCartelRank OwnRank => Profile.CartelMember?.Rank ?? MetaCartelRank.Unknown;

    static float FadeStep => Clock.Delta / Tunables.UiElementGenericFadeInDuration;

    public void Bind(SceneObject goParent, XUIHeaderStrip uiHeaderStrip)
    {
        headerStrip = uiHeaderStrip;
        headerStrip.HideNumber();
        headerStrip.HideImage1();

        var buttons = new XUIButtonSet();
        buttonAction = buttons.Bind(goParent, "Button: Action", _ => OnClickAction());
        buttonSettings = buttons.Bind(
            goParent, "Button: Settings", _ => MenuController.TransitionToMode(MenuModes.CartelConfig));
        buttonSort = buttons.Bind(goParent, "Button: Sort", _ => OnClickSort());
        buttons.InstallEventHandlers();

        uiImageClanMinTrophy = goParent.Need<UIImage>("Image: Clan Min Trophy");
        uiImageClanTrophies = goParent.Need<UIImage>("Image: Clan Trophies Icon");
        uiSystemTextMotto = goParent.Need<UISystemText>("SystemText: Motto");
        uiTextBlockTrophies = goParent.Need<UITextBlock>("TextBlock: Clan Trophies");
        uiTextBlockMembers = goParent.Need<UITextBlock>("TextBlock: Clan Members");
        uiTextBlockRequiredTrophy = goParent.Need<UITextBlock>("TextBlock: Clan Min Trophy");
        uiTextBlockSort = goParent.Need<UITextBlock>("TextBlock: Sort");
        uiBorderMembersShutter = goParent.Need<UIBorder>("Border:MembersShutter");
        uiStackPanel = goParent.Need<UIStackPanel>("StackPanel");
        ReadSortCriteria();
    }

    public UIButton? GetActionButton() => buttonAction.GetUIButton();

    /// <summary>Covers the members until they have arrived.</summary>
    public void PrePopulate(bool showCartelDetails)
    {
        ReadSortCriteria();
        PopulateSortBanner();
        ClearCartelDetails();
        SetShutterAlpha(1);
        if (showCartelDetails)
            PopulateMinimalCartelDetails();
    }

    /// <summary>
    /// Fetches the cartel, its members and the player's standing behind the wait dialog, and shows them.
    /// </summary>
    /// <param name="onDetails">The cartel has arrived, its members not yet.</param>
    public void Load(MetaID cartelID, Action? onDetails = null) =>
        MenuController.Instance.StartCoroutine(PopulateAsync(++loadRun, cartelID, onDetails));

    public void Populate()
    {
        PopulateWithCartelDetails();
        PopulateWithCartelMembers();
        PopulateSortBanner();
    }

    public void Update()
    {
        if (fadeInDetails)
        {
            var alpha = MathF.Min(uiTextBlockTrophies.FontColour.A + FadeStep, 1);
            fadeInDetails = alpha < 1;
            SetDetailsAlpha(alpha);
        }

        if (fadeInMembers)
        {
            var alpha = MathF.Max(uiBorderMembersShutter.Colour.A - FadeStep, 0);
            fadeInMembers = alpha > 0;
            SetShutterAlpha(alpha);
        }
    }

    public void CleanUp()
    {
        loadRun++;
        ClearCartelDetails();
        ClearCartelMembers();
    }

    public void Shutdown()
    {
        buttonAction.RestoreToOriginal();
        buttonSettings.RestoreToOriginal();
        buttonSort.RestoreToOriginal();
    }

    /// <summary>Also for who has come from a ladder on the map, which waited for their return.</summary>
    static void GoHome()
    {
        MenuController.ResetModeStack();
        MenuMode_Archipelago.ReturnTo(null);
        MenuController.TransitionToMode(MenuModes.MainMenu);
    }

    static void OnLeaveCartel() => CartelHelpers.Ask(Profile.RequestLeaveCartel, OnServerResponseRequestLeaveCartel);

    static void OnServerResponseRequestLeaveCartel() => CartelHelpers.OnCartelChanged(GoHome);

    static void OnServerResponseRequestJoinCartel() => CartelHelpers.OnCartelChanged(() =>
    {
        ModalLeftStripDialog.AutoShowChatTab = ChatWindow.ActiveTab.Cartel;
        GoHome();
    });

    Steps PopulateAsync(int run, MetaID cartelID, Action? onDetails)
    {
        List<(Action<ServerResponseDel> Request, Action? Then)> steps =
        [
            (done => Profile.RequestCartelData(cartelID, done), onDetails),
            (done => Profile.RequestCartelMembers(cartelID, done), null),
        ];
        if (CartelHelpers.GetIsPlayerCartelValid())
            steps.Add((Profile.RequestCartelMember, null));

        UIHelper.ShowServerWaitDialog();
        foreach (var (request, then) in steps)
        {
            var reply = new ServerWait();
            request(reply.Done);
            yield return reply;
            if (reply.Failed || run != loadRun)
            {
                UIHelper.DismissServerWaitDialog();
                if (reply.Failed)
                    ServerErrorHandler.ProcessServerError();
                yield break;
            }

            then?.Invoke();
        }

        Populate();
        UIHelper.DismissServerWaitDialog();
    }

    void ClearCartelDetails()
    {
        headerStrip.AlphaOutDetails();
        headerStrip.FadeInDetails(fadeInDetails = false);
        SetDetailsAlpha(0);
        buttonAction.SetVisibility(UIElement.VisibilityType.Hidden);
        buttonSettings.SetVisibility(UIElement.VisibilityType.Collapsed);
    }

    void SetDetailsAlpha(float alpha)
    {
        ReadOnlySpan<UITextBlock> figures = [uiTextBlockTrophies, uiTextBlockMembers, uiTextBlockRequiredTrophy];
        foreach (var text in figures)
            text.FontColour = text.FontColour.WithAlpha(alpha);
        uiSystemTextMotto.FontColour = uiSystemTextMotto.FontColour.WithAlpha(alpha);
        uiImageClanTrophies.VertexColour = uiImageClanMinTrophy.VertexColour = Colour.White.WithAlpha(alpha);
    }

    void PopulateMinimalCartelDetails()
    {
        if (Profile.CartelData is not { } cartel)
            return;

        headerStrip.ShowImage1(
            MenuControllerAssets.Instance.UiAtlases.AtlasCartelIcons,
            MenuMode_Helpers.GetCartelIconFromIndex(cartel.Icon));
        headerStrip.SetName($"{cartel.Name}", useSystemFont: true);
        headerStrip.ShowType(CartelHelpers.CanJoinCartel()
            ? TextManager.Msg(MenuMode_Helpers.GetCartelAccessibilityAsManagedText(cartel.Access))
            : CartelHelpers.LockedText);
        uiTextBlockTrophies.Text = MenuMode_Helpers.FormatNumber(cartel.Trophies);
        uiTextBlockMembers.Text = CartelHelpers.FormatMembers("CARTEL_Details_Members", cartel.NumMembers);
        uiTextBlockRequiredTrophy.Text = MenuMode_Helpers.FormatNumber(cartel.MinTrophies);
        uiSystemTextMotto.Text = CartelHelpers.MottoOf(cartel);
        headerStrip.FadeInDetails(fadeInDetails = true);
    }

    /// <summary>
    /// The last cartel that was asked, until its letter has been dealt with. None comes to who has joined another
    /// meanwhile, and one that nobody opens expires.
    /// </summary>
    static bool AwaitsAnswerOf(MetaID cartelID) =>
        PlayerPrefsHelper.ReadString(PlayerPrefLastJoinRequestID, "") == $"{cartelID}"
        && (Profile.GetProfile().ReqCartelMsg == cartelID
            || Profile.GetMessages((int)MetaMessage.InBoxGroup.Default).Exists(letter =>
                letter.MsgType is MetaMessageType.MsgTypeCartelJoinAccept or MetaMessageType.MsgTypeCartelJoinDeny
                && letter.TextOrEmpty(1) == $"{cartelID}"));

    void PopulateWithCartelDetails()
    {
        PopulateMinimalCartelDetails();
        var own = IsOwnCartel;
        var mayEdit = own && (Tunables.Permits(OwnRank, ChangeCartelIcon)
            || Tunables.Permits(OwnRank, ChangeCartelDescription) || Tunables.Permits(OwnRank, ChangeCartelAccess));
        buttonSettings.GetUIButton().Alive?.SetShown(mayEdit);

        var closed = Profile.CartelData?.Access == MetaCartel.Accessibility.InviteOnly;
        var asked = closed && AwaitsAnswerOf(Profile.CartelData!.InternalID!);
        buttonAction.SetText(TextManager.Msg(
            own ? "CARTEL_Details_LeaveButton"
            : closed ? "CARTEL_Details_RequestJoinButton" : "CARTEL_Details_JoinButton"));
        buttonAction.SetBorderSprite(own ? "Button_Red" : "Button_Green");
        buttonAction.EnableButton(
            own || (CartelHelpers.CanJoinCartel() && !CartelHelpers.GetIsPlayerCartelValid() && !asked));
        buttonAction.SetVisibility(UIElement.VisibilityType.Visible);
    }

    void OnClickAction()
    {
        if (IsOwnCartel)
        {
            var alone = Profile.CartelData?.NumMembers == 1;
            MenuMode_Helpers.ShowMessage(
                "CARTEL_LeavePrompt_Title",
                TextManager.Msg(alone ? "CARTEL_LeavePrompt_LastMember" : "CARTEL_LeavePrompt_Message"),
                "CARTEL_LeavePrompt_ButtonText", OnLeaveCartel, onClose: null, grave: true);
        }
        else if (!CartelHelpers.GetIsPlayerCartelValid() && Profile.CartelData is { InternalID: { } id } cartel)
        {
            TryToJoin(cartel, id);
        }
    }

    void TryToJoin(MetaCartel cartel, MetaID id)
    {
        if (!CartelHelpers.CheckCartelJoinCriteria(Profile.Trophies, cartel))
        {
            CartelHelpers.ShowNotice("CARTEL_NotEnoughTrophies");
        }
        else if (cartel.NumMembers >= Tunables.CartelMaxMembers)
        {
            CartelHelpers.ShowNotice("CARTEL_IsFull");
        }
        else if (cartel.Access == MetaCartel.Accessibility.AnyoneCanJoin)
        {
            Audio.Post("Hud/JoinCartel");
            CartelHelpers.Ask(done => Profile.RequestJoinCartel(id, done), OnServerResponseRequestJoinCartel);
        }
        else
        {
            CartelHelpers.Ask(
                done => Profile.RequestRequestJoinCartel(id, "", done),
                () => OnServerResponseRequestJoinInviteOnlyCartel(id));
        }
    }

    void OnServerResponseRequestJoinInviteOnlyCartel(MetaID cartelID)
    {
        CartelHelpers.ShowNotice("CARTEL_JoinInviteOnly");
        PlayerPrefsHelper.WriteString(PlayerPrefLastJoinRequestID, cartelID.ToString());
        buttonAction.DisableButton();
    }
}
