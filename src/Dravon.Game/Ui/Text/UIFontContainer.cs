namespace Dravon;

/// <summary>
/// The fonts' slot in the front end's asset holder. Texts name their styles themselves, so it holds nothing.
/// </summary>
public sealed class UIFontContainer;
