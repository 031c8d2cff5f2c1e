/*
 * Moves a chest from its drop to its floating place and sells its cards when it is tapped.
 * SetInAir or SetInWater first stores the resting place, which EnterWater applies whenever the
 * chest comes afloat. Invoke hides the chest and sells through a GoodsSale; afterwards the cards
 * still in the profile decide whether it returns or is destroyed.
 */
namespace Dravon;

/// <summary>A chest that floats off a pier. One tap sells it for what is inside.</summary>
public sealed class UIPierChest : UISelectable
{
    public enum Mode { None, InAir, InWater }

    const float DropSeconds = 3;

    Vector3 startPos, splashdownPos;
    Quaternion splashdownRot;
    float dropTimer;
    Mode mode;

    public List<MetaID> CardIDs { get; set; } = [];

    /// <summary>The commodity that is in it; null if there is none.</summary>
    public string? Goods => new GoodsSale(Cards, firstRewardOnly: true).Goods.Keys.FirstOrDefault();

    public override string? GoodsToFetch => CanInvoke() ? Goods : null;

    /// <summary>
    /// Looked up anew on each use, and IDs whose card is gone drop out. After a sale this list
    /// therefore tells what is left.
    /// </summary>
    List<MetaCard> Cards => [.. CardIDs.Select(ProfileManager.Instance.FindCard).OfType<MetaCard>()];

    /// <summary>One that was hidden during its fall comes back afloat.</summary>
    protected override void OnEnabled()
    {
        if (mode != Mode.None)
            ForceInWater();
    }

    protected override void OnStep()
    {
        if (mode != Mode.InAir)
            return;

        dropTimer += Clock.Delta;
        // After 1.5 of the 3 seconds it is halfway.
        if (dropTimer < DropSeconds)
            Transform.Position = Vector3.Lerp(startPos, splashdownPos, dropTimer / DropSeconds);
        else
            EnterWater("InWater");
    }

    public Mode GetMode() => mode;

    /// <summary>Lets it fall from where it is.</summary>
    public void SetInAir(Vector3 position, Quaternion rotation)
    {
        (startPos, splashdownPos, splashdownRot) = (Transform.Position, position, rotation);
        (mode, dropTimer) = (Mode.InAir, 0);
        PlayRange("InAir");
    }

    /// <summary>Lets it float where it is.</summary>
    public void SetInWater()
    {
        (splashdownPos, splashdownRot) = (Transform.Position, Transform.Rotation);
        ForceInWater();
    }

    /// <summary>
    /// Needs a stored resting place, since EnterWater moves the chest there.
    /// </summary>
    public void ForceInWater() => EnterWater("InWaterLoop");

    public override bool CanInvoke() => mode == Mode.InWater;

    public override void Invoke()
    {
        GoodsSale.PlayOpenEffect(Transform.Position);
        Host.Active = false;
        // The routine runs on the MenuController because the chest itself has just been hidden.
        MenuController.Instance.StartCoroutine(RequestSellChest_Async());
    }

    Steps RequestSellChest_Async()
    {
        var sale = new GoodsSale(Cards, firstRewardOnly: true);
        if (sale.Goods.Count == 0)
        {
            Destroy(Host);
            yield break;
        }

        Audio.Post("Hud/Resource/Collect_OpenChest");
        yield return Wait.For(sale.Sell(Transform.Position));
        // The chest may have been destroyed while the server was answering.
        if (this == null)
            yield break;

        // Cards that remain were not sold, so the chest is shown again and OnEnabled sets it
        // afloat.
        if (Cards.Count > 0)
            Host.Active = true;
        else
            Destroy(Host, GoodsSale.SecondsUntilGone);
    }

    void EnterWater(string range)
    {
        (mode, Transform.Position, Transform.Rotation) = (Mode.InWater, splashdownPos, splashdownRot);
        PlayRange(range);
    }

    void PlayRange(string range) => Host.Below<TimelineController>().Alive?.PlayRange(range);
}
