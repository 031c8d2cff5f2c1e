namespace Dravon;

/// <summary>The panel of actions for what is selected on an island.</summary>
public sealed partial class UIContextPanel : MonoSingleton<UIContextPanel>
{
    public static bool IsShowing() => false;

    /// <param name="gridCell">Null for the selected pier.</param>
    /// <returns>False if the cell must not be selected.</returns>
    public static bool Show(GridCell? gridCell, bool updateTutorial) => true;

    public static void Hide(bool showBottomStrip, bool updateTutorial)
    {
    }

    public static void ShowUpgrade(GridCell gridCell) => UIGame.Instance.ShowSelection(gridCell);
}
