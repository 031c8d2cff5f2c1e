namespace Dravon;

/// <summary>Comes with "OnLevelUp".</summary>
public sealed class LevelUpEventArgs(int level, int targetLevel, bool menuModeChanging) : EventArgs
{
    /// <summary>The level before.</summary>
    public int Level => level;

    public int TargetLevel => targetLevel;

    public bool MenuModeChanging => menuModeChanging;
}
