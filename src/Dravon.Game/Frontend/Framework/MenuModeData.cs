namespace Dravon;

/// <summary>One screen of the player's way through the menus, with what it was opened for.</summary>
public sealed record MenuModeData(MenuModes Mode, MetaID? UserMetaID = null, int UserInt1 = 0, int UserInt2 = 0);
