namespace Dravon;

/// <summary>The items that can be won in a mission.</summary>
public sealed class ItemManager : MonoSingletonAuto<ItemManager>;
