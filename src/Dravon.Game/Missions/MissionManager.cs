namespace Dravon;

/// <summary>The definitions of missions and the one that is being played.</summary>
public sealed class MissionManager : ResourceControllerAuto<MissionManager>;
