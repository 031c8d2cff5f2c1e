namespace Dravon.Cards;

/// <summary>The limits that the start of an older stage answered with.</summary>
public sealed class DEPRECATED_MetaProceedPlayStage
{
    public int CashCap, BoxCap;
}
