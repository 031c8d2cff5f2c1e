namespace Dravon;

/// <summary>The barge that brings what a resource base has made. One tap empties it.</summary>
public sealed class UIRewardBargeRBase : UIRewardBarge
{
    protected override string LoadedRange => "ShipFull";

    public override bool CanInvoke() => base.CanInvoke() && GetCard() != null;

    public override void Invoke()
    {
        if (GetCard() == null)
            return;

        Audio.Post("Hud/Select");
        ClaimReward();
    }

    protected override float GetSailInStartDistance() => SailDistanceFar;

    protected override Steps RequestSellChest_Async(MetaCard card) =>
        new GoodsSale([card], firstRewardOnly: false).Sell(Transform.Position);

    protected override void OnEmptied()
    {
        PlayTimelineRange("ShipEmpty");
        Get<ResourceItem>().Alive?.SetMode(ResourceItem.Mode.Inactive);
    }
}
