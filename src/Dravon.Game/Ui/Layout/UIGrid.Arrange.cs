namespace Dravon;

public partial class UIGrid
{
    protected override Size ArrangeOverride(Size finalSize)
    {
        if (definitionsU.Length == 0)
            return finalSize; // never measured

        SetFinalSize(definitionsU, finalSize.Width);
        SetFinalSize(definitionsV, finalSize.Height);
        var placed = cellChildren; // a child may change the list
        for (var i = 0; i < placed.Length; i++)
        {
            ref readonly var cell = ref cellCachesCollection[i];
            placed[i].Alive?.Arrange(new(
                StartOf(definitionsU, cell.ColumnIndex),
                StartOf(definitionsV, cell.RowIndex),
                GetFinalSizeForRange(definitionsU, cell.ColumnIndex, cell.ColumnSpan),
                GetFinalSizeForRange(definitionsV, cell.RowIndex, cell.RowSpan)));
        }

        return finalSize;
    }

    static float GetFinalSizeForRange(UIGridLayout[] definitions, int start, int count)
    {
        var size = 0f;
        for (var i = start; i < start + count; i++)
            size += definitions[i].SizeCache;

        return size;
    }
}
