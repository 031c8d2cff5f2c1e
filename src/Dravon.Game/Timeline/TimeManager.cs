namespace Dravon;

/// <summary>The root of the tree of local time scales.</summary>
public sealed class TimeManager : MonoSingletonAuto<TimeManager>;
