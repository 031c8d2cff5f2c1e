namespace Dravon.Engine;

/// <summary>How a text line behaves.</summary>
/// <param name="Hint">Shown faintly while the line is empty.</param>
/// <param name="MaxLength">In what the player sees as letters; 0 for no limit.</param>
/// <param name="Field">
/// Asked whenever the line is drawn or clicked: it lies over its field and follows it, and is not seen while there is
/// none. A line without this lies at the window's lower edge.
/// </param>
public readonly record struct TextEntryOptions(string? Hint = null, int MaxLength = 0, Func<TextField?>? Field = null);

/// <summary>What the player believes to type into.</summary>
/// <param name="Place">In pixels from the bottom left.</param>
/// <param name="TextSize">In units of the interface, whose screens stand in a column 640 wide.</param>
/// <param name="Wraps">Its text stands in lines, from the top. Otherwise it slides so that the caret stays in view.</param>
public readonly record struct TextField(Rect Place, float TextSize, bool Wraps = false);
