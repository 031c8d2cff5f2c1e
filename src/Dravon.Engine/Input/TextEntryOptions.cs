namespace Dravon.Engine;

/// <summary>How a text line behaves.</summary>
/// <param name="Hint">Shown faintly while the line is empty.</param>
/// <param name="MaxLength">In UTF-16 units; 0 for no limit.</param>
public readonly record struct TextEntryOptions(string? Hint = null, int MaxLength = 0);
