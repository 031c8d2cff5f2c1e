namespace Dravon;

/// <summary>Pauses and resumes a running level.</summary>
public sealed class PauseManager : MonoSingletonAuto<PauseManager>;
