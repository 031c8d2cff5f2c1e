namespace Dravon;

/// <summary>Decides where the level is heard from.</summary>
public sealed class AudioListenerManager : MonoSingletonAuto<AudioListenerManager>;
