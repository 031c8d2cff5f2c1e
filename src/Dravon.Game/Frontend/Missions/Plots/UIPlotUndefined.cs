namespace Dravon;

/// <summary>An island that is only there to be looked at.</summary>
public sealed class UIPlotUndefined : UIPlotBase;

/// <summary>The island of the cinema. It has no sign, and a tap does nothing.</summary>
public sealed class UIPlotCinema : UIPlotBase;
