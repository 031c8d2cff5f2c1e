namespace Dravon;

/// <summary>Lists the island's themes and weathers, to try, to buy and to use. Every choice closes it.</summary>
public sealed class UICustomiseIslandDialog : UISingleDialog<UICustomiseIslandDialog>
{
    public SceneObject RowTemplate = null!;
    public UIStackPanel UiStackPanelThemes = null!, UiStackPanelWeather = null!;

    ExitAction? exitActionTheme, exitActionWeather;

    /// <summary>Hears the choice once the dialog has gone. Both are ids of attributes.</summary>
    /// <param name="view">What to show; empty if the player has cancelled.</param>
    /// <param name="change">What to set on the layout; empty if the player only wants a look.</param>
    public delegate void ExitAction(string view, string change);

    /// <param name="delT">Also hears a cancelling.</param>
    public static void Show(ExitAction delT, ExitAction delW) =>
        Open(MenuControllerAssets.Instance.UiPrefabs.PrefabCustomiseIsland, dialog => dialog.Initialise(delT, delW));

    protected override void SetUp()
    {
        foreach (var theme in ThemeManager.AllThemeAttributes())
            AddRow(UiStackPanelThemes).PopulateTheme(theme, (view, change) => Exit(exitActionTheme, view, change));
        foreach (var weather in ThemeManager.WeatherAttributes())
            AddRow(UiStackPanelWeather).PopulateWeather(weather, (view, change) => Exit(exitActionWeather, view, change));
    }

    protected override void OnCancel() => Exit(exitActionTheme, "", "");

    void Initialise(ExitAction delTheme, ExitAction delWeather) => (exitActionTheme, exitActionWeather) = (delTheme, delWeather);

    UICustomiseDialogItem AddRow(UIStackPanel list) => RowTemplate.Copy(list.Host).Get<UICustomiseDialogItem>()!;

    void Exit(ExitAction? listener, string view, string change) =>
        PlayClosing(BodySeconds, () => listener?.Invoke(view, change));
}
