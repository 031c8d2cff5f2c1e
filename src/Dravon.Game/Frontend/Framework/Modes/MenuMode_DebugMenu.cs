namespace Dravon;

/// <summary>A mode without a screen, in which a developer can hold the menus still.</summary>
public sealed class MenuMode_DebugMenu : MenuMode;
