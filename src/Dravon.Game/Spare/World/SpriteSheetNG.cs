namespace Dravon;

/// <summary>Leafs through the cells of its material's picture, from left to right and then downward.</summary>
public sealed class SpriteSheetNG : Script
{
    public int ColCount = 4, RowCount = 4;

    /// <summary>Of the first cell.</summary>
    public int RowNumber, ColNumber;

    public int TotalCells = 4, Fps = 10;

    protected override void OnStep() => SetSpriteAnimation(ColCount, RowCount, RowNumber, ColNumber, TotalCells, Fps);

    public void SetSpriteAnimation(int columns, int rows, int rowNumber, int colNumber, int totalCells, int fps)
    {
        if (columns < 1 || rows < 1 || totalCells < 1 || Get<Renderer>().Alive?.Material.Alive is not { } material)
            return;

        var (down, across) = Math.DivRem((int)(Clock.Now * fps) % totalCells, columns);
        var size = new Vector2(1f / columns, 1f / rows);
        material.MainOffset = new((colNumber + across) * size.X, 1 - (rowNumber + down + 1) * size.Y);
        material.MainScale = size;
    }
}
