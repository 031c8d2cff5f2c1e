namespace Dravon;

/// <summary>The player's hand on the home island: what is selected, and what a touch does.</summary>
public sealed partial class UIGame : Script
{
    /// <summary>The card of the selected building; null while none is.</summary>
    public static MetaCard? SelectedCard => null;
}
