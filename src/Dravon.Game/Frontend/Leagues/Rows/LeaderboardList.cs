namespace Dravon;

/// <summary>One board in a list that scrolls.</summary>
/// <remarks>
/// Only the rows in view and a few beside it exist: one that leaves is filled again for one that comes. Two hundred
/// real rows are 25 MB, and the collector's pauses for them show as jerks.
/// </remarks>
public sealed class LeaderboardList(SceneObject root)
{
    /// <summary>That of the row's template, with the gap below it.</summary>
    const int RowHeight = 82;

    /// <summary>On either side of the view, for what a fast finger brings in before the next step.</summary>
    const int SpareRows = 3;

    readonly UIScrollViewer uiScrollViewer = root.Need<UIScrollViewer>("ScrollViewer");

    /// <summary>Each row with the index of the slot that it shows; -1 while it is free.</summary>
    readonly List<(LeaderboardEntryItemBase Row, int Slot)> panels = [];

    PanelSlotData[] panelDataList = [];
    int[] tops = [];

    /// <summary>As high as the whole board. What stands between its rows goes in here too.</summary>
    public UIGrid Rows { get; } = root.Need<UIGrid>("Grid: Rows");

    public void ScrollToStart() => uiScrollViewer.SetTargetPosition(Vector3.Zero, immediate: true);

    /// <returns>How far below the list's top the row of that slot begins.</returns>
    public int TopOf(int slot) => tops[slot];

    /// <param name="slots">All of one kind, and of the same as before unless the panels were removed since.</param>
    public void Show(IEnumerable<PanelSlotData> slots)
    {
        var height = 0;
        panelDataList = [.. slots];
        tops = Array.ConvertAll(panelDataList, slot => (height += slot.SpaceAbove + RowHeight) - RowHeight);
        Rows.Height = height;
        for (var i = 0; i < panels.Count; i++)
        {
            panels[i] = (panels[i].Row, -1);
            panels[i].Row.GetUIElement().SetDrawn(false);
        }

        Update();
    }

    /// <summary>Fills as many rows as it takes, but makes at most one.</summary>
    public void Update()
    {
        var scale = UIUtility.AdjustForDefinition(1f);
        var top = -uiScrollViewer.ScrollPosition.Y / scale;
        var first = Math.Max(SlotAt(top) - SpareRows, 0);
        var end = Math.Min(SlotAt(top + uiScrollViewer.ViewportSize.Height / scale) + SpareRows, tops.Length);
        for (var slot = first; slot < end; slot++)
        {
            if (!Place(slot, first, end))
                break;
        }
    }

    public void RemovePanels()
    {
        panels.Clear();
        Rows.DestroyChildElements();
        Show([]);
    }

    /// <returns>The first slot that begins there or below.</returns>
    int SlotAt(float y) => Array.BinarySearch(tops, (int)y) is var found && found < 0 ? ~found : found;

    /// <summary>Sees to it that the slot has a row, taking one whose own slot is outside the range.</summary>
    /// <returns>False if a new one was needed.</returns>
    bool Place(int slot, int first, int end)
    {
        var free = -1;
        for (var i = 0; i < panels.Count; i++)
        {
            if (panels[i].Slot == slot)
                return true;
            if (free < 0 && (panels[i].Slot < first || panels[i].Slot >= end))
                free = i;
        }

        if (panelDataList[slot].Populate(free < 0 ? null : panels[free].Row, Rows) is not { } row)
            return false;

        row.SetSpaceAbove(tops[slot]);
        row.ShowSkipped(panelDataList[slot].SpaceAbove == LeaderboardEntryItemBase.SpacerAroundUs);
        row.GetUIElement().SetDrawn(true);
        if (free < 0)
            panels.Add((row, slot));
        else
            panels[free] = (row, slot);
        return free >= 0;
    }
}
