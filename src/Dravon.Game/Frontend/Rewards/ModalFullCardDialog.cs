namespace Dravon;

/// <summary>Shows one card full screen until the player taps.</summary>
public sealed partial class ModalFullCardDialog : ModalDialogBase
{
    public static void InvokeAsync(
        MetaCard card, Action<MetaID?>? onComplete = null, bool doBurnEffect = false,
        Layers bkgndFaderLayer = Layers.Default, List<MetaID>? swipeSortedCardList = null)
    {
        // Later: opens the card.
    }
}
