namespace Dravon;

/// <summary>The resource bases that the player holds.</summary>
public sealed class RBaseManager : ResourceControllerAuto<RBaseManager>
{
    public bool EnteredRBase => false;

    public static IslandCards? RBaseIslandCards => null;

    public static EnemyCard? PullEnemyCard(string deckName) => null;

    public void OnAppBoot()
    {
    }
}
