/*
 * Shows the troops held, lets the player edit a message and sends it as a request for more.
 * CheckAndInvokeAsync decides whether to ask the server for troops before opening; InvokeDialog
 * then fills button, tiles and message. While the dialog is open, OnStep redraws the tiles when
 * the profile's troops change and counts down the wait on the send button. The message lives in
 * messageText, is sent from there, and is stored in the preferences on dismissal.
 */
using System.Buffers.Text;
using System.Text;
using System.Text.Unicode;

namespace Dravon;

/// <summary>Shows the troops in the headquarters, and asks the cartel for more.</summary>
public sealed class ModalTroopRequestDialog : ModalDialogBase
{
    const string PrefKeyMessageText = "UI_TroopRequest_MessageText";

    /// <summary>By <see cref="Clock.Real"/>.</summary>
    static double timeOfLastTroopDataFetch = double.NegativeInfinity;

    readonly List<TroopPanel> cardObjectList = [];
    XUIButton buttonEditText = new(), buttonSend = new();
    UIGrid uiGrid = null!;
    string messageText = "";
    /// <summary>
    /// True while the wait between requests runs. PopulateRequestButton sets it, and OnStep does no
    /// countdown without it.
    /// </summary>
    bool monitorRequestTime;
    /// <summary>
    /// The whole seconds last written on the button; -1 matches no running time, so the next step
    /// writes it afresh.
    /// </summary>
    int shownSeconds;
    /// <summary>
    /// The troop data that the tiles were made from, which OnStep compares with the profile's.
    /// </summary>
    MetaTroops? shownTroops;

    /// <summary>
    /// Negative infinity makes the time since the last fetch infinite, so the next opening is not
    /// held back by the delay.
    /// </summary>
    static ModalTroopRequestDialog() => GameLoop.OnReset(() => timeOfLastTroopDataFetch = double.NegativeInfinity);

    static ProfileManager Profile => ProfileManager.Instance;

    static string ExampleMessage => TextManager.Msg("TROOPS_Request_ExampleMessage");

    /// <summary>
    /// Zero, meaning no wait, if the player has no card for troop requests.
    /// </summary>
    static TimeSpan Cooldown => Profile.FindCard(MiscCards.TroopRequest)?.TimeTillUpgrade() ?? TimeSpan.Zero;

    public static ModalTroopRequestDialog? FetchDialog() => Fetch<ModalTroopRequestDialog>("UIRoot:TroopRequestDialog");

    /// <summary>Opens the dialog with fresh troops, or tells that it takes a cartel and a boot camp.</summary>
    public static void CheckAndInvokeAsync()
    {
        // The server is asked only if there is room and the last fetch is older than the delay; a
        // full headquarters opens at once with the troops already known.
        if (!Profile.GetHQTroopInfo(out var used, out var limit))
        {
            ShowNotice("NoCartelOrBootCamp");
        }
        else if (used < limit
            && Clock.Real - timeOfLastTroopDataFetch > MetaConstsManager.MetaConsts.TroopDelayBetweenServerChecks)
        {
            MenuMode_Helpers.AskServer(Profile.RequestPvPGetTroopData, () =>
            {
                // Stamped when the answer arrives, so asking alone does not start the delay.
                timeOfLastTroopDataFetch = Clock.Real;
                InvokeAsync();
            });
        }
        else
        {
            InvokeAsync();
        }
    }

    public static void InvokeAsync() =>
        InvokeWhenLoaded(ModalQuitDialog.SceneGroupID, FetchDialog, dialog => dialog.Alive?.InvokeDialog());

    public static void DismissDialog() => FetchDialog().Alive?.DismissDialogI();

    public void InvokeDialog()
    {
        if (IsUp)
            return;

        PopulateRequestButton();
        PopulateTroops();

        // An empty or unreadable stored text gives way to the example in the current language.
        messageText = ReadMessage() is { Length: > 0 } stored ? stored : ExampleMessage;
        buttonEditText.SetText(messageText);
        ShowDialog(true);
    }

    public override void DismissDialogI()
    {
        // The keyboard is finished before messageText is read below, because its callbacks can
        // still change that field.
        OSKHelper.Instance.Finish(accept: false);

        // The example is looked up each time: the player may speak another language by then.
        var own = messageText == ExampleMessage ? "" : messageText;
        // Stored as Base64 over UTF-8, the form that ReadMessage expects: "Hi" becomes "SGk=". The
        // untouched example is stored as empty.
        PlayerPrefsHelper.WriteString(PrefKeyMessageText, Convert.ToBase64String(Encoding.UTF8.GetBytes(own)));
        ShowDialog(false);
    }

    protected override void BindElements()
    {
        BindCloseButton();
        buttonEditText =
            BindButton("Button: Edit Text", _ => OnClickEditText(), XUIButton.StateType.AnimateBorderColoursNotSize);
        buttonSend = BindButton("Button: Send", _ => OnClickSend());
        uiGrid = Host.Need<UIGrid>("Grid: Troops");
    }

    protected override void OnStep()
    {
        base.OnStep();

        // The members answer behind the open dialog.
        if (shownTroops != Profile.Troops)
        {
            PopulateTroops();
            PopulateRequestButton();
        }

        if (!monitorRequestTime)
            return;

        var left = Cooldown;
        // The wait is over: this call clears monitorRequestTime and enables the button, unless the
        // headquarters is full.
        if (left <= TimeSpan.Zero)
        {
            PopulateRequestButton();
        }
        else if ((int)left.TotalSeconds != shownSeconds)
        {
            // The text is made anew only when the whole second changes; 61.9 and 61.2 both count
            // as 61.
            shownSeconds = (int)left.TotalSeconds;
            buttonSend.SetText(MenuMode_Helpers.FormatTime(left));
        }
    }

    /// <summary>A builder may have made room.</summary>
    protected override void OnCardsChanged() => PopulateRequestButton();

    /// <summary>
    /// Leaves by the usual way, so that the message is stored on exit too.
    /// </summary>
    protected override void CloseForExit() => DismissDialogI();

    protected override void OnShutDown()
    {
        CartelTroopCard.RemoveTroops(uiGrid, cardObjectList);
    }

    static void ShowNotice(string name, Action? onClosed = null) => MenuMode_Helpers.ShowNotice(
        $"TROOPS_Request_{name}_Title", $"TROOPS_Request_{name}_Prompt", $"TROOPS_Request_{name}_ButtonText", onClosed);

    /// <returns>Empty if none is stored, or it is garbled.</returns>
    static string ReadMessage()
    {
        var stored = PlayerPrefsHelper.ReadString(PrefKeyMessageText, "") ?? "";
        // Both checks come before their decoding step: invalid Base64 would throw, and invalid
        // UTF-8 would turn into replacement characters.
        return Base64.IsValid(stored) && Convert.FromBase64String(stored) is var bytes && Utf8.IsValid(bytes)
            ? Encoding.UTF8.GetString(bytes)
            : "";
    }

    void PopulateRequestButton()
    {
        // 20 of 20 is full, 19 of 20 is not. Being full comes before the wait in the caption, and
        // either one disables the button.
        var full = Profile.GetHQTroopInfo(out var used, out var limit) && used >= limit;
        var left = Cooldown;
        (monitorRequestTime, shownSeconds) = (left > TimeSpan.Zero, -1);
        buttonSend.SetText(
            full ? TextManager.Msg("TROOPS_Request_ButtonText_HQFull")
            : monitorRequestTime ? MenuMode_Helpers.FormatTime(left)
            : TextManager.Msg("TROOPS_Request_ButtonText_Send"));
        buttonSend.EnableButton(!full && !monitorRequestTime);
    }

    void PopulateTroops()
    {
        shownTroops = Profile.Troops;
        CartelTroopCard.RemoveTroops(uiGrid, cardObjectList);
        // Pairs each ID with the count at the same position and stops at the shorter list; missing
        // troop data gives no tiles and so the empty prompt.
        foreach (var (id, count) in (Profile.Troops?.Troops ?? []).Zip(Profile.Troops?.TroopCount ?? []))
        {
            if (count > 0 && CardDefinitionManager.Instance.CardDefinition<AttributeCardDefinition>(id) is { } troop)
                cardObjectList.Add(new(troop, count));
        }

        CartelTroopCard.LayoutTroops(uiGrid, cardObjectList);
        Host.Need<UITextBlock>("TextBlock: Empty Prompt").SetShown(cardObjectList.Count == 0);
    }

    void OnClickEditText()
    {
        // An edit still open is accepted first, so that the new one starts from its text.
        OSKHelper.Instance.Finish(accept: true);
        // Typing changes only the button's text. Accepting or hiding the keyboard keeps the text
        // in messageText, and rejecting puts the kept text back on the button.
        TextFields.Edit(
            buttonEditText.GetUISystemText(), messageText, MetaConstsManager.MetaConsts.TroopMaxRequestMessageLength,
            buttonEditText.SetText,
            OnOSKFinalise, reject: _ => buttonEditText.SetText(messageText), hide: OnOSKFinalise);
    }

    void OnOSKFinalise(string text) => buttonEditText.SetText(messageText = text);

    void OnClickSend()
    {
        // Text still being typed is accepted before messageText is sent.
        OSKHelper.Instance.Finish(accept: true);
        // A cache lifetime of 0 asks for a new member list, since OnRequestSent counts the members
        // in it.
        CartelHelpers.Ask(
            done => Profile.RequestCartelRequestTroops(messageText, done),
            () => CartelDataManager.Instance.CachePlayerCartelMembers(cacheLifetimeInMinutes: 0, _ => OnRequestSent()));
    }

    void OnRequestSent()
    {
        ChatCartelManager.Instance.RequestUpdate();
        PopulateRequestButton();
        var room = Profile.GetHQTroopInfo(out var used, out var limit) && used < limit;
        // A list of exactly one member means that nobody else can answer; a missing list does not
        // count as alone.
        var alone = CartelDataManager.Instance.GetCachedPlayerCartelMembers() is [_];
        // Lack of room is told before being alone, and the dialog closes only after the notice
        // does.
        ShowNotice(!room ? "FullBarracks" : alone ? "RequestUnheard" : "RequestSent", DismissDialogI);
    }

    sealed class TroopPanel(AttributeCardDefinition cardDef, int ownedCount) : CartelTroopCard(cardDef)
    {
        protected override void Populate()
        {
            // No price is shown here, so the overlay image is hidden and its text carries the
            // count, such as "x3".
            Button.InstallEventHandlers();
            Tile.Need<UIImage>("Image: Overlay").SetShown(false);
            Tile.Need<UITextBlock>("TextBlock: Overlay").Text = $"x{MenuMode_Helpers.FormatNumber(ownedCount)}";
        }
    }
}
