namespace QOR;

/// <summary>One node of an authored graph.</summary>
public sealed class GraphNode;
