namespace Dravon;

/// <summary>Marks something outside the model that sinks with it.</summary>
public sealed class BuildingDynamicPart : Script;
