namespace Dravon;

/// <summary>The game's side of the push-notification service.</summary>
public sealed class QOROneSignal : MonoSingletonAuto<QOROneSignal>;
