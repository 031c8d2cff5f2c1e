/*
 * Writes the id of a purchased product to the log.
 */
namespace Dravon;

/// <summary>Purchases for real money.</summary>
public sealed class PurchaseManager : MonoSingletonAuto<PurchaseManager>
{
    public void PurchaseEventHandler(string productID) => Log.Info($"Purchased : {productID}");
}
