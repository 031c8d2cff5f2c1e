namespace Dravon;

/// <summary>
/// Whether a grid's track is as large as its content, has a fixed size, or takes a share of the rest.
/// </summary>
public enum UIGridUnitType { Auto, Pixel, Star }
