namespace Dravon;

/// <summary>
/// Labels and buttons that are painted anew in each pass of the <see cref="OnGUIManager"/>. Places are pixels from the
/// top left.
/// </summary>
public sealed class DebugPanel
{
    const float LetterSize = 15;

    static readonly Colour ButtonColour = Colour.FromBytes(0x1F, 0x3B, 0x52, 220);

    readonly Dictionary<Vector2, (string Text, Texture Sheet)> lines = [];

    public void Label(Rect place, string text)
    {
        if (!lines.TryGetValue(place.Min, out var line) || line.Text != text)
        {
            EngineObject.Destroy(line.Sheet);
            lines[place.Min] = line = (text, new Texture((int)place.Width, (int)place.Height, PixelFormat.Alpha8));
            TextRaster.Draw(line.Sheet, 0, 0, text, new TextStyle("NotoSans-Bold", LetterSize));
        }

        // Text is rastered from the top down, so it is painted upside down.
        var top = Window.Height - place.Y;
        Paint.Picture(line.Sheet, new Rect(place.X + 1, top - 1, line.Sheet.Width, -line.Sheet.Height), Colour.Black);
        Paint.Picture(line.Sheet, new Rect(place.X, top, line.Sheet.Width, -line.Sheet.Height), Colour.White);
    }

    /// <returns>Whether a finger came down on it in this step.</returns>
    public bool Button(Rect place, string text)
    {
        var onScreen = new Rect(place.X, Window.Height - place.Y - place.Height, place.Width, place.Height);
        Paint.Picture(null, onScreen, ButtonColour);
        var inset = MathF.Round((place.Height - LetterSize * 1.4f) / 2);
        Label(new Rect(place.X + inset, place.Y + inset, place.Width, place.Height), text);
        return Input.Touches is [{ Phase: TouchPhase.Began } touch, ..] && onScreen.Contains(touch.Position);
    }

    public void Release()
    {
        foreach (var (_, sheet) in lines.Values)
            EngineObject.Destroy(sheet);
        lines.Clear();
    }
}
