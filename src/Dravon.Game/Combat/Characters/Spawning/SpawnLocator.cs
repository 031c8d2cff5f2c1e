namespace Dravon;

/// <summary>A point at which a defender may appear.</summary>
public sealed partial class SpawnLocator : Script
{
    public string EnemyDeck = "";
}
