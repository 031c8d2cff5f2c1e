namespace Dravon.Cards;

/// <summary>The server's answer to the end of a raid on another player.</summary>
public sealed class MetaProceedEndMission
{
    public int TrophiesWon;
}
