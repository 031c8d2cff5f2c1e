namespace Dravon;

/// <summary>Comes with "OnMenuModeChanged".</summary>
public sealed class MenuModeChangedEventArgs(MenuModes oldMode, MenuModes newMode) : EventArgs
{
    public MenuModes OldMode => oldMode;

    public MenuModes NewMode => newMode;
}
