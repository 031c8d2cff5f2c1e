namespace Dravon;

/// <summary>The dialog of a backpack's golden square, which has nothing of its own.</summary>
public sealed class ModalBackpackGoldSquareDialog : ModalDialogBase;
