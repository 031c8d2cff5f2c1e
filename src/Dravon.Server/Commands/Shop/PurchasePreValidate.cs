namespace Dravon.Server;

/// <summary>Notes for which offer a product is about to be bought. Whether it may be is for the store to say.</summary>
sealed class PurchasePreValidate : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Strs is [var product, var offerID, ..] && Till.Find(product, offerID, profile.Data) is { } offer)
            profile.State<Till>().Opened[product] = offer.FriendlyID;
        else
            reply.Refuse("no such product");
    }
}
