namespace Dravon.Cards;

/// <summary>The server's answer to the start of a mission.</summary>
public sealed class MetaProceedPlayMission
{
    public bool GoodToGo;
}
