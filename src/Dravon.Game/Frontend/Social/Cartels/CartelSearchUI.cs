namespace Dravon;

/// <summary>Finds cartels by name or, without one, at random.</summary>
public sealed class CartelSearchUI
{
    const int MostResults = 20;

    static readonly Comparer<MetaCartel> EasiestFirst = Comparer<MetaCartel>.Create(CartelHelpers.Compare);

    readonly List<CartelInfoPanel> cartelPanels = [];
    readonly HashSet<MetaID?> uniqueCartelIDs = [];
    XUIButton buttonEditText = new();
    UITextBlock uiTextBlockEmpty = null!;
    UIScrollViewer uiScrollViewer = null!;
    UIStackPanel uiStackPanel = null!;
    string searchText = "";
    bool editing;

    public enum InitialPopulate
    {
        None,

        /// <summary>What the last search found.</summary>
        Existing,
        Random,
    }

    public void Bind(SceneObject parent)
    {
        var buttons = new XUIButtonSet();
        buttonEditText = buttons.Bind(
            parent, "Button: Edit Text", _ => EditText(), XUIButton.StateType.AnimateBorderColoursNotSize);
        buttons.Bind(parent, "Button: Do Search", _ => OnClickDoSearch());
        buttons.InstallEventHandlers();
        uiTextBlockEmpty = parent.Need<UITextBlock>("TextBlock: Empty");
        uiScrollViewer = parent.Need<UIScrollViewer>("ScrollViewer");
        uiStackPanel = uiScrollViewer.Host.Need<UIStackPanel>("StackPanel");
    }

    public void Populate(InitialPopulate initPop)
    {
        searchText = "";
        buttonEditText.SetText(TextManager.Msg("CHAT_EnterTextPrompt"));
        uiTextBlockEmpty.TextManagerMessage = "CARTEL_Search_InstructionsPrompt";
        uiTextBlockEmpty.SetShown(true);
        ClearList();
        if (initPop == InitialPopulate.Random)
            DoSearch();
        else if (initPop == InitialPopulate.Existing)
            PopulateWithCartels();
    }

    public UIButton? GetFirstCartelElement() => cartelPanels is [var first, ..] ? first.GetUIButton() : null;

    public void OnLoseFocus() => OSKHelper.Instance.Finish(accept: false);

    public void CleanUp()
    {
        OnLoseFocus();
        ClearList();
    }

    void ClearList()
    {
        RemoveResults();
        uiScrollViewer.ScrollPosition = Vector2.Zero;
        uiScrollViewer.SetFocusPosition(Vector3.Zero);
    }

    void RemoveResults()
    {
        cartelPanels.Clear();
        uniqueCartelIDs.Clear();
        uiStackPanel.DestroyChildElements();
    }

    void DoSearch()
    {
        RemoveResults();
        var profile = ProfileManager.Instance;
        if (searchText.Length == 0)
            CartelHelpers.Ask(done => profile.RequestFindRandomCartels(MostResults, done), PopulateWithCartels);
        else
            CartelHelpers.Ask(done => profile.RequestSearchCartel(searchText, MostResults, done), PopulateWithCartels);
    }

    void PopulateWithCartels()
    {
        // The front end may have been left while the search was out.
        if (uiStackPanel == null)
            return;

        var found = (ProfileManager.Instance.GetCartelOverviews() ?? [])
            .OrderByDescending(cartel => searchText.Equals($"{cartel.Name}", StringComparison.OrdinalIgnoreCase))
            .ThenBy(cartel => cartel, EasiestFirst);
        foreach (var cartel in found.Where(cartel => uniqueCartelIDs.Add(cartel.InternalID)))
        {
            var panel = new CartelInfoPanel();
            panel.CreateAndBind(uiStackPanel);
            panel.Populate(cartel);
            cartelPanels.Add(panel);
        }

        uiTextBlockEmpty.TextManagerMessage = "CARTEL_Search_Empty";
        uiTextBlockEmpty.SetShown(cartelPanels.Count == 0);
    }

    void EditText()
    {
        OSKHelper.Instance.Finish(accept: true);
        editing = true;
        buttonEditText.SetText(searchText);
        TextFields.Edit(
            buttonEditText.GetUISystemText(), searchText, MetaConstsManager.MetaConsts.CartelMaxSearchLength,
            buttonEditText.SetText, OnOSKFinalise, OnOSKReject, OnOSKHide);
    }

    void OnOSKFinalise(string text)
    {
        OnOSKHide(text);
        DoSearch();
    }

    void OnOSKHide(string text)
    {
        (searchText, editing) = (text, false);
        buttonEditText.SetText(text);
    }

    void OnOSKReject(string text)
    {
        editing = false;
        buttonEditText.SetText("");
    }

    void OnClickDoSearch()
    {
        // Accepting the name searches by itself.
        var searches = editing;
        OSKHelper.Instance.Finish(accept: true);
        if (!searches)
            DoSearch();
    }
}
