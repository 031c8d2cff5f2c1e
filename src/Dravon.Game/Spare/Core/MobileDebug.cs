namespace Dravon;

/// <summary>Shows the last lines of a log of its own over the picture, for as long as it stands in a scene.</summary>
public sealed class MobileDebug : Script
{
    const int ShownLines = 40;
    const float LetterSize = 14;

    Texture? sheet;
    string shownText = "";

    static MobileDebug() => GameLoop.OnReset(() => DebugText = "");

    public static string DebugText { get; private set; } = "";

    public static void Log(string text) => DebugText += text + "\n";

    protected override void OnEnabled() => OnGUIManager.Add(Draw);

    protected override void OnDisabled() => OnGUIManager.Remove(Draw);

    protected override void OnDestroyed() => Destroy(sheet);

    void Draw()
    {
        if (shownText != DebugText)
            Write(DebugText);

        // Text is rastered from the top down, so it is painted upside down.
        if (sheet != null)
            Paint.Picture(sheet, new Rect(0, Window.Height, sheet.Width, -sheet.Height), Colour.White);
    }

    void Write(string text)
    {
        shownText = text;
        Destroy(sheet);
        sheet = new Texture(Window.Width, Window.Height, PixelFormat.Alpha8);
        var style = new TextStyle("NotoSans-Bold", LetterSize) { MaxWidth = Window.Width };
        TextRaster.Draw(sheet, 0, 0, string.Join('\n', text.Split('\n').TakeLast(ShownLines)), style);
    }
}
