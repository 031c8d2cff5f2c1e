namespace QOR;

/// <summary>Marks an object that plays a graph.</summary>
public sealed class GraphController : Script;
