namespace Dravon;

/// <summary>A small model below the counters that tells how far something is, and leads there when it is tapped.</summary>
/// <typeparam name="T">The badge's own class, of which one is enabled at a time.</typeparam>
public abstract class UIInfoBadge<T>(string model) : Script
    where T : UIInfoBadge<T>
{
    readonly XUIButton button = new();
    readonly ShopModels models = new(Layers.User_QORUI);
    readonly ShownTime shownTime = new();
    UITextBlock uiTextBlockTime = null!;
    string shownKey = "";

    /// <summary>What it is about.</summary>
    protected abstract string Title { get; }

    protected override void OnCreated()
    {
        uiTextBlockTime = Host.Need<UITextBlock>("TextBlock: Time");
        var face = Host.Need<UIButton>($"Button:{Name["Grid:".Length..]}");
        face.Hint = () => Title;
        button.Bind(face, _ => OnClickAction(), XUIButton.StateType.AnimateImageBrightnessAndScale);
    }

    protected override void OnEnabled()
    {
        shownKey = "";
        button.InstallEventHandlers();
    }

    protected override void OnDisabled()
    {
        button.RemoveEventHandlers();
        models.Release();
    }

    protected abstract void OnClickAction();

    protected void LoadDynamicModels()
    {
        if (!models.IsLoadedOrLoading)
            Run(models.Load(Host, ("SackIcon", model)));
    }

    /// <summary>Makes a text only when it would read differently.</summary>
    protected void ShowTime(string key, TimeSpan time)
    {
        if (!shownTime.Changes(time) && key == shownKey)
            return;

        shownKey = key;
        Show(TextManager.Msg(key, ("<VALUE>", MenuMode_Helpers.FormatTimeShort(time))));
    }

    protected void Show(string text) => uiTextBlockTime.Text = text;
}
