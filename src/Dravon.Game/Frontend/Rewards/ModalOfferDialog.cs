namespace Dravon;

/// <summary>Shows a special offer, and sells it.</summary>
public partial class ModalOfferDialog : ModalDialogBase
{
    // Later: true while a purchase is with the store or the server.
    public bool ProcessingOffer => false;

    public void BindOffer(string contentID, string offerID)
    {
        // Later: takes the offer's texts, cards and price.
    }

    /// <param name="done">Gets true after an error.</param>
    public void LoadAssets(Action<bool> done) => done(true); // Later: loads the offer's pictures and models.

    public void InvokeDialog()
    {
        // Later: shows the offer.
    }
}
