/*
 * Carries one loot card through sailing in, lying at the dock and sailing out, each a mode of the
 * logic controller. The position runs from negative at sea to 0 at the dock, and Sail and MoveTo
 * change it together with speed and wake. ClaimReward starts a routine shared by all barges, in
 * which the subclass sells the card. If the card is then gone from the profile, the barge leaves
 * and destroys itself. LinkToCard and LinkToDock belong before the modes are set, as the modes use
 * the dock.
 */
namespace Dravon;

/// <summary>A ship that brings a card of loot to a dock, and sails out again when that has been taken.</summary>
/// <remarks>It moves along its dock's forward axis, on which the sea lies behind it.</remarks>
public abstract class UIRewardBarge : UISelectable
{
    public enum Mode { None, SailIn, Docked, SailOut }

    protected const float SailDistanceNear = -35, SailDistanceFar = -150;

    const float BrakingDistance = -15, LeastSpeed = 1, LeavingAcceleration = -3;
    const float FoamPerMetre = 9;

    /// <summary>One barge is emptied at a time.</summary>
    static Routine? sale;

    readonly LogicControllerBase logicController = new();
    MetaID? cardID;
    HarbourController.HarbourID harbourID = HarbourController.HarbourID.Unused;
    int dockIndex = HarbourController.NoDock;
    SceneObject? collectVFX;
    ParticleEffect? wake;
    /// <summary>
    /// pos is never above 0. A positive velocity leads towards the dock, a negative one out to sea.
    /// </summary>
    float pos, velocity, velocityMax;

    static UIRewardBarge() => GameLoop.OnReset(() => sale = null);

    protected UIRewardBarge()
    {
        logicController.RegisterLogicMode((int)Mode.SailIn, _ => SailInBegin(), SailInUpdate, null);
        logicController.RegisterLogicMode((int)Mode.Docked, _ => DockedBegin(), null, null);
        logicController.RegisterLogicMode((int)Mode.SailOut, _ => CastOff(), SailOutUpdate, null);
    }

    /// <remarks>While one of a harbour's barges is being unloaded, the others have to wait.</remarks>
    public override string? GoodsToFetch =>
        (GetMode() == Mode.Docked || (GetMode() == Mode.SailIn && !UIGame.Instance.Shows(PlaceOfGoods)))
        && GetCard() is { } card && !card.UnderConstruction()
        && LevelBuilder.Instance.GetHarbourController(harbourID).Alive?.GetBestInvokableBarge() == this
            ? GetRewardResourceCommodityFromCard(card) ?? Commodities.Gold
            : null;

    /// <summary>Its dock, to which it may still be sailing.</summary>
    public override Vector3 PlaceOfGoods => Transform.Parent!.Position;

    /// <summary>
    /// A finished routine may stay in the field, so it is asked whether it still runs.
    /// </summary>
    protected static bool Selling => sale is { Running: true };

    /// <summary>What its timeline plays while it is loaded.</summary>
    protected abstract string LoadedRange { get; }

    public static bool IsBargeCard(MetaCard card) => card.FID.HasPrefix(MiscCards.BargePrefix);

    /// <summary>Reads "miscBarge_rating_level". Level 0 is still locked.</summary>
    /// <returns>False for no card and for a barge's id that makes no sense. Any other card gives -1 twice.</returns>
    public static bool GetBargeInfoFromCard(MetaCard? card, out int bargeRating, out int bargeLevel)
    {
        (bargeRating, bargeLevel) = (-1, -1);
        if (card == null || !IsBargeCard(card))
            return card != null;

        var numbers = card.FID.AsSpan(MiscCards.BargePrefix.Length);
        var gap = numbers.IndexOf('_');
        // What follows the prefix is split at the first underscore: "2_0" gives rating 2 and level
        // 0. Without an underscore both stay -1. On false the values mean nothing, since a failed
        // parse leaves 0 behind.
        return gap >= 0 && int.TryParse(numbers[..gap], out bargeRating)
            && int.TryParse(numbers[(gap + 1)..], out bargeLevel);
    }

    /// <returns>The first thing in it, if that is gold, elixir or oil.</returns>
    public static string? GetRewardResourceCommodityFromCard(MetaCard? card) =>
        card != null && new GoodsSale([card], firstRewardOnly: true).Goods.Keys.FirstOrDefault()
            is (Commodities.Gold or Commodities.Elixir or Commodities.Oil) and var commodity
            ? commodity
            : null;

    protected override void OnCreated() =>
        (collectVFX, wake) = (Host.Below("BargeReadyToCollect"), Host.Below<ParticleEffect>("Wake"));

    protected override void OnEnabled()
    {
        PlayTimelineRange(LoadedRange);
        if (GetMode() == Mode.SailIn)
            Audio.Post("Hud/Barge_Arrive");
    }

    protected override void OnStep()
    {
        logicController.UpdateController();
        // Flips the effect when it differs from what is wanted, so Active is not set on every
        // step.
        if (collectVFX != null && collectVFX.Active != (IsInteractable() && ReadyToCollect()))
            collectVFX.Active = !collectVFX.Active;
    }

    protected override void OnDisabled()
    {
        if (GameLoop.Quitting)
            return;

        // A hidden barge gets no steps to finish its journey. One that was leaving is destroyed,
        // and one that was arriving is put at its dock at once.
        if (GetMode() == Mode.SailOut)
            Destroy(Host);
        else if (GetMode() == Mode.SailIn)
            SetDocked();
    }

    public void LinkToCard(MetaCard? card) => cardID = card?.IID;

    public void LinkToDock(HarbourController.HarbourID harbour, int dock) => (harbourID, dockIndex) = (harbour, dock);

    public void SetSailIn() => logicController.SetLogicMode((int)Mode.SailIn);

    public void SetDocked() => logicController.SetLogicMode((int)Mode.Docked);

    /// <summary>
    /// A negative mode of the controller is read as None.
    /// </summary>
    public Mode GetMode() => (Mode)Math.Max(logicController.CurrentMode, 0);

    public MetaID? GetCardID() => cardID;

    public MetaCard? GetCard() => ModalShipLootDialog.GetMiscCardByIID(cardID);

    public bool GetBargeInfo(out MetaCard? card, out int bargeRating, out int bargeLevel) =>
        GetBargeInfoFromCard(card = GetCard(), out bargeRating, out bargeLevel);

    public bool IsInteractable() => GetMode() is Mode.SailIn or Mode.Docked;

    public override bool CanInvoke() => !Selling && !UIHelper.WaitDialogIsActive() && IsInteractable();

    public override void UpgradingEnd() => Audio.Post("Hud/Barge_Ready");

    /// <summary>Sells its card, unless another barge is being emptied.</summary>
    public virtual void ClaimReward()
    {
        GoodsSale.PlayOpenEffect(Transform.Position);
        // Started on the MenuController, so that the sale does not depend on the barge staying
        // active.
        if (!Selling && GetCard() is { } card)
            sale = MenuController.Instance.StartCoroutine(SellAndLeave(card));
    }

    protected virtual bool ReadyToCollect() => !Selling;

    protected abstract float GetSailInStartDistance();

    /// <summary>
    /// Must end only after the server has answered, because SellAndLeave then checks whether the
    /// card is gone. A card that is still there keeps the barge where it is.
    /// </summary>
    protected abstract Steps RequestSellChest_Async(MetaCard card);

    protected virtual void OnEmptied()
    {
    }

    protected void PlayTimelineRange(string range) => Host.Below<TimelineController>().Alive?.PlayRange(range);

    Steps SellAndLeave(MetaCard card)
    {
        yield return Wait.For(RequestSellChest_Async(card));
        if (GetCard() != null)
            yield break;

        // Comes before the check on the barge, so the dock's entry is written even if the barge
        // was destroyed during the wait.
        LevelBuilder.SetPreferenceKeyHarbourDock((int)harbourID, dockIndex, "");
        if (this == null)
            yield break;

        logicController.SetLogicMode((int)Mode.SailOut);
        OnEmptied();
    }

    void CastOff()
    {
        // Must be set before Sail runs: the least speed of 1 has to stay below it, or Math.Clamp
        // throws.
        velocityMax = Rand.RandomFloat(4, 6);
        SetShipOutlineVisible(true);
    }

    void SailInBegin()
    {
        CastOff();
        // Set ahead of MoveTo, which takes the strength of the wake from it.
        velocity = velocityMax;
        MoveTo(GetSailInStartDistance());
        // A barge that is still inactive makes this sound in OnEnabled instead.
        if (Host.ActiveInHierarchy)
            Audio.Post("Hud/Barge_Arrive");
    }

    void SailInUpdate()
    {
        // It gains speed up to 15 metres off the dock and then brakes. From 5 it is down to 1
        // after 12 metres, and the least speed carries it over the last 3 instead of letting it
        // stop short.
        Sail(acceleration: pos < BrakingDistance ? 1 : -1, LeastSpeed);
        // The exact comparison works because Sail caps the position at 0.
        if (pos == 0)
            SetDocked();
    }

    void DockedBegin()
    {
        velocity = 0;
        MoveTo(0);
        SetShipOutlineVisible(false);
    }

    void SailOutUpdate()
    {
        // From rest, with a top speed of 6, it reaches -6 after two seconds. A barge claimed while
        // still sailing in must first lose its forward speed.
        Sail(LeavingAcceleration, -velocityMax);
        if (pos < SailDistanceFar)
            Destroy(Host);
    }

    void Sail(float acceleration, float velocityMin)
    {
        velocity = Math.Clamp(velocity + acceleration * Clock.Delta, velocityMin, velocityMax);
        MoveTo(MathF.Min(pos + velocity * Clock.Delta, 0));
    }

    void MoveTo(float distance)
    {
        Transform.LocalPosition = Vector3.Forward * (pos = distance);
        wake.Alive?.EmissionRate = FoamPerMetre * MathF.Abs(velocity);
    }

    void SetShipOutlineVisible(bool visible) =>
        Host.Above<HarbourController>().Alive?.SetShipOutlineVisible(dockIndex, visible);
}
