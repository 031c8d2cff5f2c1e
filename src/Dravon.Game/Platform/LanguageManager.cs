namespace Dravon;

/// <summary>The language that the game is shown in.</summary>
public sealed class LanguageManager : MonoSingletonAuto<LanguageManager>;
