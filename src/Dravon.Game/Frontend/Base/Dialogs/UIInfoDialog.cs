namespace Dravon;

/// <summary>Shows a building's model and figures as they are, and what the colours in them mean.</summary>
public sealed class UIInfoDialog : UISingleDialog<UIInfoDialog>
{
    MetaID? selectedCardID;
    BuildingCardDefinition? shown;
    BuildingPortrait? portrait;

    protected override string BackgroundName => "Button: Close";

    /// <summary>For the building that is selected.</summary>
    public static void Show() => Open(UIGame.Instance.TemplateDialogInfo, holdTaps: true);

    public static void Hide() => Dialog.Alive?.PlayClosing(BodySeconds);

    /// <summary>Adds a row for each line, in their order.</summary>
    public static List<UIVariableDecorator> AddStatLines(UIStackPanel panel, IEnumerable<VariableDecorator> lines)
    {
        List<UIVariableDecorator> rows = [];
        foreach (var line in lines.OrderBy(line => line.Order))
        {
            var row = UIGame.Instance.TemplateVariableDecorator!.Copy(panel.Host).Get<UIVariableDecorator>()!;
            row.Initialise(line);
            row.Refresh();
            rows.Add(row);
        }

        return rows;
    }

    protected override void SetUp()
    {
        selectedCardID = UIGame.SelectedCard?.IID;
        OnCardsChanged();
    }

    protected override void OnCardsChanged()
    {
        if (MissionManager.GetIslandCards()?.Card(selectedCardID) is not { } card
            || BuildingCardDefinition.Definition(card) is not { } building)
            return;

        Host.Need<UITextBlock>("TextBlock:Title").Text = TextManager.Msg(building.Name);
        Host.Need<UITextBlock>("TextBlock:Level").Text = TextManager.Msg("INFODIALOG_Level", building.Level);
        Host.Need<UITextBlock>("TextBlock:TypeInfo").Text =
            building.Description is { Length: > 0 } key ? TextManager.Msg(KeyHere(key)) : "";
        if (building != shown)
        {
            portrait?.Release();
            (shown, portrait) = (building, new BuildingPortrait(card, building, Host.Need("Image:Type")));
        }

        var lines = Host.Need<UIStackPanel>("StackPanel:Info");
        lines.DestroyChildElements();
        ShowLegend(AddStatLines(lines, BuildingCardDefinition.GetInfoVariables(card)!));
    }

    /// <summary>Some have another text in a held base, where nothing is built or upgraded.</summary>
    static string KeyHere(string description)
    {
        var inBase = $"{description}_Base";
        return RBaseManager.Instance.EnteredRBase && TextManager.GetHasMessage(inBase) ? inBase : description;
    }

    protected override void OnDestroyed()
    {
        portrait?.Release();
        base.OnDestroyed();
    }

    protected override void OnCancel() => Hide();

    void ShowLegend(List<UIVariableDecorator> rows)
    {
        var tunables = MetaConstsManager.MetaConsts;
        (string Mark, string Key)[] marks =
        [
            (tunables.BuildingInfoAttributeColour, "INFODIALOG_AttributeDesc"),
            (tunables.BuildingInfoBoosterColour, "INFODIALOG_BoosterDesc"),
        ];
        var used = Array.FindAll(marks, entry => rows.Exists(row => row.ValueContains(entry.Mark)));
        Host.Need<UIGrid>("Grid:Keys").SetShown(used.Length > 0);
        for (var place = 0; place < marks.Length; place++)
        {
            var text = Host.Need<UITextBlock>($"TextBlock:Key{place + 1}");
            text.SetShown(place < used.Length);
            if (place < used.Length)
                text.Text = used[place].Mark + TextManager.Msg(used[place].Key);
        }
    }
}
