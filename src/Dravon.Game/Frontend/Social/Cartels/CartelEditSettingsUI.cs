using static Dravon.Cards.MetaCartel;
using static Dravon.Cards.MetaCartelPermitIndex;
using static Dravon.UIScrollViewer;

namespace Dravon;

/// <summary>The form that founds a cartel or changes the player's own. Nothing is sent before its button.</summary>
public sealed class CartelEditSettingsUI
{
    readonly XUIPurchaseButton buttonAction = new();
    XUIButton buttonName = new(), buttonIcon = new(), buttonMotto = new();
    XUIButton[] accessButtons = [];
    UIImage uiImageIcon = null!;
    UITextBlock uiTextBlockType = null!, uiTextBlockMinTrophy = null!;
    UIScrollViewer uiScrollViewerMotto = null!;
    string workingName = "", workingMotto = "";

    /// <summary>As it is stored: the first motto of an invented cartel is the key of a text.</summary>
    string? storedMotto;

    CommodityAmount costToCreate;
    int workingIcon, workingMinTrophy;
    Accessibility workingAccess;
    bool editingExistingCartel;
    EditTextObject currentEditTextObject;

    enum EditTextObject { None, Name, Motto }

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public void Bind(SceneObject parent, UIButton action)
    {
        const XUIButton.StateType Field = XUIButton.StateType.AnimateBorderColoursNotSize;
        var buttons = new XUIButtonSet();
        buttonName = buttons.Bind(parent, "Button: Name", _ => EditText(EditTextObject.Name), Field);
        buttonMotto = buttons.Bind(parent, "Button: Description", _ => EditText(EditTextObject.Motto), Field);
        buttonIcon = buttons.Bind(parent, "Button: Icon", _ => OnClickIcon());
        accessButtons =
        [
            buttons.Bind(parent, "Button: Previous Type", _ => OnClickType()),
            buttons.Bind(parent, "Button: Next Type", _ => OnClickType()),
            buttons.Bind(parent, "Button: Previous Min Trophy", _ => OnClickMinTrophy(up: false)),
            buttons.Bind(parent, "Button: Next Min Trophy", _ => OnClickMinTrophy(up: true)),
        ];
        buttons.InstallEventHandlers();
        buttonAction.Bind(action, _ => OnClickAction());
        buttonAction.AddButtonHandlers();

        uiImageIcon = parent.Need<UIImage>("Image: Icon");
        uiTextBlockType = parent.Need<UITextBlock>("TextBlock: Type");
        uiTextBlockMinTrophy = parent.Need<UITextBlock>("TextBlock: Min Trophy");
        uiScrollViewerMotto = parent.Need<UIScrollViewer>("ScrollViewer: Description");
    }

    /// <summary>An empty form for a new cartel.</summary>
    public void SetCartelInfo(CommodityAmount cost)
    {
        SetCartelInfo(new MetaCartel { Icon = 1, MinTrophies = Tunables.CartelCreateMinPlayerTrophy });
        (editingExistingCartel, costToCreate) = (false, cost);
    }

    public void SetCartelInfo(MetaCartel cartel)
    {
        (workingName, workingMotto, workingIcon) = ($"{cartel.Name}", CartelHelpers.MottoOf(cartel), cartel.Icon);
        (workingAccess, workingMinTrophy) = (cartel.Access, cartel.MinTrophies);
        (storedMotto, editingExistingCartel) = (cartel.Motto?.Text, true);
    }

    public void Populate()
    {
        ShowWorkingValues();
        if (editingExistingCartel)
            buttonAction.PopulateForText(TextManager.Msg("CARTEL_Create_SaveButton"));
        else
            buttonAction.PopulateForCommodity(costToCreate, TextManager.Msg("CARTEL_Create_CreatePrompt"));

        buttonName.EnableButton(!editingExistingCartel); // a cartel keeps its name

        // The server would refuse the whole form for one change that the rank does not allow.
        buttonIcon.EnableButton(May(ChangeCartelIcon));
        buttonMotto.EnableButton(May(ChangeCartelDescription));
        Array.ForEach(accessButtons, button => button.EnableButton(May(ChangeCartelAccess)));
    }

    public void CleanUp() => OSKHelper.Instance.Finish(accept: false);

    static void AcceptTyping() => OSKHelper.Instance.Finish(accept: true);

    static void OnServerResponseRequestCreateCartel()
    {
        Audio.Post("Hud/JoinCartel");
        ModalLeftStripDialog.AutoShowChatTab = ChatWindow.ActiveTab.Cartel;
        CartelHelpers.EndJoinTutorial();
        OnServerResponseRequestChangeCartelDetails();
    }

    static void OnServerResponseRequestChangeCartelDetails()
    {
        CartelDataManager.Instance.CacheCartelDataAsPlayers();
        IslandManager.Instance.ReleaseUIIsland();
        MenuController.TransitionToPreviousMode();
    }

    bool May(MetaCartelPermitIndex right) => !editingExistingCartel
        || Tunables.Permits(ProfileManager.Instance.CartelMember?.Rank ?? MetaCartelRank.Unknown, right);

    void ShowWorkingValues()
    {
        buttonName.SetText(workingName.Length > 0 ? workingName : TextManager.Msg("CARTEL_Create_DefaultName"));
        buttonMotto.SetText(
            workingMotto.Length > 0 ? workingMotto : TextManager.Msg("CARTEL_Create_DefaultDescription"));
        uiScrollViewerMotto.VerticalScrollBarVisibility = ScrollBarVisibilityType.Auto;
        uiImageIcon.AtlasSprite = MenuMode_Helpers.GetCartelIconFromIndex(workingIcon);
        uiTextBlockType.TextManagerMessage = MenuMode_Helpers.GetCartelAccessibilityAsManagedText(workingAccess);
        uiTextBlockMinTrophy.Text = MenuMode_Helpers.FormatNumber(workingMinTrophy);
    }

    void EditText(EditTextObject which)
    {
        if (which == currentEditTextObject)
            return;

        var (button, text, maxLength) = which == EditTextObject.Name
            ? (buttonName, workingName, Tunables.CartelMaxNameLength)
            : (buttonMotto, workingMotto, Tunables.CartelMaxMottoLength);
        TextFields.Edit(
            button.GetUISystemText(), text, maxLength, button.SetText,
            OnOSKFinalise, _ => EndEdit(), hide: OnOSKFinalise);

        // Only now: opening the keyboard has ended the other text's edit.
        currentEditTextObject = which;
        if (which == EditTextObject.Motto)
            uiScrollViewerMotto.VerticalScrollBarVisibility = ScrollBarVisibilityType.Disabled;
    }

    void OnOSKFinalise(string text)
    {
        if (currentEditTextObject == EditTextObject.Name)
            workingName = text;
        else
            workingMotto = text;
        EndEdit();
    }

    void EndEdit()
    {
        currentEditTextObject = EditTextObject.None;
        ShowWorkingValues();
    }

    void OnClickIcon()
    {
        AcceptTyping();
        ModalCartelIconDialog.InvokeAsync(workingIcon, icon =>
        {
            workingIcon = icon;
            ShowWorkingValues();
        });
    }

    void OnClickType()
    {
        AcceptTyping();
        workingAccess =
            workingAccess == Accessibility.InviteOnly ? Accessibility.AnyoneCanJoin : Accessibility.InviteOnly;
        ShowWorkingValues();
    }

    void OnClickMinTrophy(bool up)
    {
        AcceptTyping();
        workingMinTrophy = Tunables.StepRequiredTrophies(workingMinTrophy, up);
        ShowWorkingValues();
    }

    void OnClickAction()
    {
        AcceptTyping();
        (workingName, workingMotto) = (workingName.Trim(), workingMotto.Trim());
        var profile = ProfileManager.Instance;
        if (workingName.IsInvisible)
        {
            CartelHelpers.ShowNotice("CARTEL_BlankName");
        }
        else if (workingMotto.IsInvisible)
        {
            CartelHelpers.ShowNotice("CARTEL_BlankMotto");
        }
        else if (editingExistingCartel)
        {
            // One that was left alone stays in everybody's own language.
            var motto = storedMotto != null && TextManager.MsgOrText(storedMotto) == workingMotto
                ? storedMotto
                : workingMotto;
            CartelHelpers.Ask(
                done => profile.RequestChangeCartelDetails2(
                    motto, workingIcon, workingAccess, workingMinTrophy, done),
                OnServerResponseRequestChangeCartelDetails);
        }
        else
        {
            CartelHelpers.Ask(
                done => profile.RequestCreateCartel2(
                    workingName, workingMotto, workingIcon, workingAccess, workingMinTrophy, done),
                OnServerResponseRequestCreateCartel);
        }
    }
}
