namespace QOR;

/// <summary>The service of authored graphs.</summary>
public sealed class GraphManager : MonoSingletonAuto<GraphManager>;
