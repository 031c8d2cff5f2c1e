namespace Dravon;

/// <summary>Hands out places in a texture row by row; a row is as tall as the tallest thing in it.</summary>
public sealed class ShelfPacker(int width, int height)
{
    int currentPackX;
    int currentPackY;
    int heighestPackY;

    /// <returns>Null when the last row is used up. The last column and row of texels are never given away.</returns>
    public RectInt? Place(int wanted, int tall)
    {
        if (currentPackX + wanted >= width)
        {
            currentPackY += heighestPackY;
            currentPackX = heighestPackY = 0;
        }

        if (wanted >= width || currentPackY + tall >= height)
            return null;

        var place = new RectInt(currentPackX, currentPackY, wanted, tall);
        currentPackX += wanted;
        heighestPackY = int.Max(heighestPackY, tall);
        return place;
    }
}
