namespace Dravon;

/// <summary>Knows all roots of the interface and routes touches to them.</summary>
public sealed partial class UIManager : MonoSingletonAuto<UIManager>;
