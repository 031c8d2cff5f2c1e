namespace Dravon;

public partial class UIScrollViewer
{
    public void RecalculateScrollBarSizes()
    {
        verticalScrollBarWidth = horizontalScrollBarHeight = 0;
        InvalidateMeasure();
    }

    void InvalidateIndicators() => InvalidateMesh();

    static void SubscribeToSprites()
    {
    }
}
