namespace Dravon;

/// <summary>The enemies that one spawner draws from.</summary>
public sealed partial class EnemyDeck
{
    public int CardCountFromHealth(float health) => 0;

    public int MedalCountFromHealth(float health) => 0;
}
