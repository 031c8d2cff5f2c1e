using System.Text.RegularExpressions;

namespace Dravon;

/// <summary>The screen with the licences of what the game is made with.</summary>
public sealed partial class MenuMode_Options_Legal : MenuMode
{
    const string ModeScene = "MenuScene_Options_Legal";

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        var root = MenuController.GetSceneRootNode(ModeScene)!;
        root.Need<UITextBlock>("TextBlock: Android").Text = ReadNotices();
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        base.Begin(menu, previousMode);
        ModalTopStripDialog.ShowBackButton(null);
        ModalBottomStripDialog.Disable();
        MenuController.ForceUIRootUpdate(ModeScene);
    }

    public override void End(MenuController menu, int nextMode)
    {
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.Enable();
        base.End(menu, nextMode);
    }

    protected override string[] DoEnumerateScenes() => [ModeScene];

    /// <summary>
    /// The file is laid out for a wide terminal. Here paragraphs flow, and each library keeps its line.
    /// </summary>
    static string ReadNotices()
    {
        var program = typeof(MenuMode_Options_Legal).Assembly;
        using var file = new StreamReader(program.GetManifestResourceStream("notices")!);
        return Padding().Replace(Wrap().Replace(file.ReadToEnd().ReplaceLineEndings("\n"), " "), " · ")
            .Replace("\n · ", "\n");
    }

    [GeneratedRegex(@"(?<=\S)\n(?:(?=\S)| {3,})")]
    private static partial Regex Wrap();

    [GeneratedRegex(" {2,}")]
    private static partial Regex Padding();
}
