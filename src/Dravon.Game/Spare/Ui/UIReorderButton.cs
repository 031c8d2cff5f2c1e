namespace Dravon;

/// <summary>Marks the handle by which an item of a list is dragged.</summary>
public sealed class UIReorderButton : Script;
