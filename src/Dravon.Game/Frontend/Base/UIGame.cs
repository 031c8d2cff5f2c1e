namespace Dravon;

/// <summary>The player's hand on the home island: what is selected, and what a touch does.</summary>
public sealed partial class UIGame : MonoSingleton<UIGame>
{
    public enum InputMode
    {
        Inactive,
    }

    public SceneObject? PrefabBuildConfirmation;

    /// <summary>The card of the selected building; null while none is.</summary>
    public static MetaCard? SelectedCard => null;

    [Runtime] public bool LockSelection { get; set; }

    [Runtime] public SceneObject? SelectedPier { get; set; }

    public void SetLogicMode(InputMode mode)
    {
    }

    public void HideSelection(bool updateTutorial)
    {
    }

    public void ShowLayout(bool show, bool fade)
    {
    }

    public void UpdateSelectedCard(MetaCard? card)
    {
    }

    public void UpdateSelectedGridCell(GridCell? cell)
    {
    }

    public void CenterCameraOnGridCell(GridCell cell, bool tutorialZoom)
    {
    }

    public void StartLayoutRelocate(MetaCard card)
    {
    }

    public void PlayBuildingEffect(SceneObject? building, string range)
    {
    }

    public List<CommodityEffectInfo> CommodityEffects = [];
}
