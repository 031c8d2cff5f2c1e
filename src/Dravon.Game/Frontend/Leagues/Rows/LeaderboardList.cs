namespace Dravon;

/// <summary>The rows of one board in a list that scrolls. It makes one row a step, and keeps them for the next board.</summary>
public sealed class LeaderboardList(SceneObject root)
{
    readonly UIScrollViewer uiScrollViewer = root.Need<UIScrollViewer>("ScrollViewer");
    readonly UIStackPanel uiStackPanel = root.Need<UIStackPanel>("StackPanel");
    readonly List<LeaderboardEntryItemBase?> panels = [];
    PanelSlotData[] panelDataList = [];
    int populatePanelDataIndex;

    public void ScrollToStart() => uiScrollViewer.SetTargetPosition(Vector3.Zero, immediate: true);

    /// <param name="slots">All of one kind, and of the same as before.</param>
    public void Show(IEnumerable<PanelSlotData> slots)
    {
        (panelDataList, populatePanelDataIndex) = ([.. slots], 0);
        while (panels.Count > panelDataList.Length)
        {
            uiStackPanel.DestroyChild(panels[^1]?.GetUIElement());
            panels.RemoveAt(panels.Count - 1);
        }
    }

    public void Update()
    {
        while (AddNextPanel())
        {
        }
    }

    public void RemovePanels() => Show([]);

    /// <returns>Whether a row could be used again, which costs little.</returns>
    bool AddNextPanel()
    {
        if (populatePanelDataIndex == panelDataList.Length)
            return false;

        var index = populatePanelDataIndex++;
        var reused = index < panels.Count;
        if (!reused)
            panels.Add(null);

        panels[index] = panelDataList[index].Show(panels[index], uiStackPanel);
        return reused;
    }
}
