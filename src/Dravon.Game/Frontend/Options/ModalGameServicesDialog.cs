namespace Dravon;

/// <summary>The screens of the local game services: the list of achievements, and the best score.</summary>
public sealed class ModalGameServicesDialog : ModalDialogBase
{
    public SceneObject? RowTemplate;

    UITextBlock uiTextBlockTitle = null!, uiTextBlockSummary = null!;
    UIStackPanel uiStackPanel = null!;

    /// <summary>Null while the score shows.</summary>
    GameServicesClient? listed;

    int shownVersion;

    public static ModalGameServicesDialog? FetchDialog() => Fetch<ModalGameServicesDialog>("UIRoot:GameServices");

    public static void ShowAchievements(GameServicesClient services) => Open(dialog =>
    {
        dialog.listed = services;
        dialog.ListAchievements(services);
    });

    public static void ShowScore(long score) => Open(dialog =>
    {
        dialog.StartList("LBOARD_XP_Title", "");
        dialog.AddRow(Commodities.XP, MenuMode_Helpers.FormatNumber(score), TextManager.Msg("LBOARD_XP_Desc"));
    });

    protected override void BindElements()
    {
        BindCloseButton();
        uiTextBlockTitle = Host.Need<UITextBlock>("TextBlock:Title");
        uiTextBlockSummary = Host.Need<UITextBlock>("TextBlock: Summary");
        uiStackPanel = Host.Need<UIStackPanel>("StackPanel:Content");
    }

    protected override void OnStep()
    {
        base.OnStep();

        // Those earned before the sign-in come in one by one.
        if (listed != null && listed.Version != shownVersion)
            ListAchievements(listed);
    }

    protected override void OnAndroidBackButton() => ShowDialog(false);

    protected override void OnShutDown() => listed = null;

    static void Open(Action<ModalGameServicesDialog> fill) =>
        InvokeWhenLoaded(MenuMode_Options.SceneGroupID, FetchDialog, dialog =>
        {
            if (dialog == null || dialog.IsUp)
                return;

            dialog.ShowDialog(true);
            fill(dialog);
            dialog.UiDialogRoot.ForceUpdate();
        });

    void ListAchievements(GameServicesClient services)
    {
        shownVersion = services.Version;
        var all = services.Achievements;
        var earned = all.Count(each => each.Completed);
        StartList(
            "ACHIEVEMENT_Title", TextManager.Msg("ACHIEVEMENT_Count", ("<VALUE>", earned), ("<LIMIT>", all.Count)));
        foreach (var (_, name, completed) in all.OrderByDescending(each => each.Completed))
        {
            AddRow(
                completed ? Commodities.Trophy : "Icon_Padlock",
                TextManager.Msg($"ACHIEVEMENT_{name}"), TextManager.Msg($"ACHIEVEMENT_{name}_Desc"), completed);
        }
    }

    void StartList(string titleKey, string summary)
    {
        uiTextBlockTitle.Text = TextManager.Msg(titleKey);
        uiTextBlockSummary.Text = summary;
        uiTextBlockSummary.SetShown(summary.Length > 0);
        uiStackPanel.DestroyChildElements();
    }

    void AddRow(string sprite, string title, string text, bool bright = true)
    {
        var row = RowTemplate!.Copy(uiStackPanel.Host);
        row.Get<UIBorder>()!.AtlasSprite = bright ? "Panel_Paper" : "Panel_Inset";
        row.Need<UIImage>("Image: Icon").AtlasSprite = sprite;
        row.Need<UITextBlock>("TextBlock: Name").Text = title;
        row.Need<UITextBlock>("TextBlock: Desc").Text = text;
    }
}
