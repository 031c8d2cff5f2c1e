namespace Dravon;

/// <summary>Turns over the cards that the player has won.</summary>
public sealed partial class ModalCardRewardDialog
{
    public enum ChestType { Standard, Premium, VIP, PVP5stars, Big, Legendary, SuperLegendary }

    public static void InvokeAsync_Generic(List<MetaCard> cards, Action onComplete) => onComplete();

    public static void InvokeAsync_Mission(MetaMissionData mission, List<MetaCard> cards, Action onComplete) =>
        InvokeAsync_Generic(cards, onComplete);

    public static void InvokeAsync_PVP(string opponentName, List<MetaCard> cards, Action onComplete) =>
        InvokeAsync_Generic(cards, onComplete);

    // Later: lets the temple's gift burst from a volcano.
    public static void InvokeAsync_Volcano(List<MetaCard> cards, Action onComplete) =>
        InvokeAsync_Generic(cards, onComplete);
}
