namespace Dravon;

/// <summary>Video adverts.</summary>
public sealed class QORAdManager : MonoSingletonAuto<QORAdManager>;
