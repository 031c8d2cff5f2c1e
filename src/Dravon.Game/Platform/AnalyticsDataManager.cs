namespace Dravon;

/// <summary>What analytics reports of the device and the frame rate.</summary>
public sealed class AnalyticsDataManager : MonoSingletonAuto<AnalyticsDataManager>;
