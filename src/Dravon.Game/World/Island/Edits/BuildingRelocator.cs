namespace Dravon;

/// <summary>Sits on a building for as long as the player is moving it.</summary>
public sealed partial class BuildingRelocator : Script;
