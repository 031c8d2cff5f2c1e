namespace Dravon;

/// <summary>Something on an island that answers taps itself, and hides the cell behind it from them.</summary>
public class UISelectable : Script
{
    /// <summary>What waits there to be fetched; null if nothing does.</summary>
    public virtual string? GoodsToFetch => null;

    public virtual Vector3 PlaceOfGoods => Transform.Position;

    public virtual bool CanShowRewards() => true;

    public virtual bool CanInvoke() => false;

    public virtual void Invoke()
    {
    }

    public virtual void UpgradingBegin()
    {
    }

    public virtual void UpgradingEnd()
    {
    }
}
