namespace QOR;

/// <summary>An authored graph.</summary>
public sealed class GraphData : DataAsset;
