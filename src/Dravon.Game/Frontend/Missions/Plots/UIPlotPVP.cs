namespace Dravon;

/// <summary>The carrier on the map, from which raids on other players start.</summary>
// Later: shows its price or the price of a search, and starts the raid.
public sealed class UIPlotPVP : UIPlotBase;
