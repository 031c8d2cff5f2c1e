namespace Dravon;

/// <summary>The damage that a skill does to the building under attack.</summary>
public sealed partial class ApplyBuildingDamage : Script;
