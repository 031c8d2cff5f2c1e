namespace Dravon;

/// <summary>The busy spinner. The window draws it over everything, so it also turns while scenes load.</summary>
public static class ActivityIndicatorView
{
    /// <param name="sx">A share of a screen's width, which is the column in the middle of a wide window.</param>
    /// <param name="sy">A share of its height, from the top.</param>
    /// <param name="atOnce">Also for the shortest wait.</param>
    public static void StartActivityIndicator(float sx, float sy, bool atOnce = false)
    {
        var column = MathF.Min(1, Window.Height * Window.Narrowest / Window.Width);
        Window.ShowSpinner(0.5f + (sx - 0.5f) * column, 1 - sy, atOnce);
    }

    /// <summary>Harmless when no spinner is shown.</summary>
    public static void StopActivityIndicator() => Window.HideSpinner();

    /// <summary>The spinner turns by itself: those who wait need not call this.</summary>
    public static void UpdateActivityIndicator()
    {
    }
}
