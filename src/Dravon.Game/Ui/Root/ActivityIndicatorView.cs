namespace Dravon;

/// <summary>The busy spinner. The window draws it over everything, so it also turns while scenes load.</summary>
public static class ActivityIndicatorView
{
    /// <param name="sx">A share of the picture's width.</param>
    /// <param name="sy">A share of its height, from the top.</param>
    public static void StartActivityIndicator(float sx, float sy) => Window.ShowSpinner(sx, 1 - sy);

    /// <summary>Harmless when no spinner is shown.</summary>
    public static void StopActivityIndicator() => Window.HideSpinner();

    /// <summary>The spinner turns by itself: those who wait need not call this.</summary>
    public static void UpdateActivityIndicator()
    {
    }
}
