namespace Dravon;

/// <summary>The label over a building of the home island.</summary>
public sealed partial class ResourceItem : Script;
