/*
 * Init finishes within the call: it marks the first adding of products as complete, then calls
 * initSuccess, which therefore already finds InitialProductAddCompleted true.
 */
namespace Dravon;

/// <summary>The game's door to the store.</summary>
public sealed partial class IAPManager : MonoSingletonAuto<IAPManager>
{
    public bool InitialProductAddCompleted { get; private set; }

    public void Init(
        Action<string> purchaseEvent, string[]? consumables, string[]? nonConsumables, string[]? subscriptions,
        Action? initSuccess, Action? initFailure, Action? addSuccess, Action? addFailure, Action? deferred)
    {
        InitialProductAddCompleted = true;
        initSuccess?.Invoke();
    }
}
