namespace Dravon;

/// <summary>The localised texts, by key.</summary>
public sealed class TextManager : MonoSingletonAuto<TextManager>;
