namespace Dravon;

// Later: the listeners, and which of them hears.
/// <summary>Decides where the level is heard from.</summary>
public sealed class AudioListenerManager : MonoSingletonAuto<AudioListenerManager>;
