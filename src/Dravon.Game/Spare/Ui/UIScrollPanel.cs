namespace Dravon;

/// <summary>Marks an object as the scrolling part of a screen. The work is <see cref="UIScrollViewer"/>'s.</summary>
public sealed class UIScrollPanel : Script;
