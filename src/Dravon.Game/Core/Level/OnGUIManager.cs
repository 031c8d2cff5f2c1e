namespace Dravon;

/// <summary>The debugging panels that components offer.</summary>
public sealed class OnGUIManager : MonoSingletonAuto<OnGUIManager>;
