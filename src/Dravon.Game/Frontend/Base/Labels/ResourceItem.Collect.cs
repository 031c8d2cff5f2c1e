/*
 * Runs the three modes in which the label pays something out: goods waiting at a producer or
 * barge, a single earned amount, and the temple's gift. InactiveUpdate or a caller picks the mode,
 * its Begin method attaches the elements, and its Update method runs until it sets the label back
 * to Inactive. A tap goes through InvokeCollect, which starts the request and sets the collected
 * flag. From then on the mode only waits for its effects, if it has any, because leaving it
 * destroys the elements they are drawn in. FlyAmount is called from OnStep ahead of the mode's
 * update, so a finished flight can end the mode in the same step.
 */
namespace Dravon;

// The bubble over goods that wait, the amount that rises when they are taken, and the temple's daily gift.
public sealed partial class ResourceItem
{
    const float AmountRise = 150, AmountSeconds = 1;
    /// <summary>
    /// Production rates are per day, so they are divided by the first value. The second caps the
    /// configured interval in GetBuildingCardRewardAvailable.
    /// </summary>
    const float SecondsPerDay = 86_400, LongestProductionInterval = 3600;

    /// <summary>The bubble or the temple's button, whichever shows.</summary>
    UIButton? button;

    UIElement? fullSign;
    UITextBlock? textBlockWaiting, textBlockCollectionAmount;
    SceneObject? effectRoot;
    CardsWatch collectCards;
    /// <summary>
    /// CollectBegin sets this to -1, which no waiting amount equals, so the first refresh writes
    /// the text.
    /// </summary>
    int shownWaiting;
    /// <summary>
    /// Only AttachButton clears collected. The request's reply clears collectInFlight, and so does
    /// OnDisabled. The value of storeIsFull is renewed only when the cards change.
    /// </summary>
    bool collected, collectInFlight, storeIsFull;
    int collectionAmount;
    string collectionCommodity = "";

    /// <summary>The temple's gift; and of a full producer behind the screen's buttons, which looks as if it had none.</summary>
    string? OwnGoodsToFetch => GetMode() switch
    {
        Mode.RetentionReward when !collected => Commodities.Gem,
        Mode.Collect when IsCovered && UIGame.Instance.Shows(Transform.Position) && CanCollect()
            && GetCard() is { Type: CardTypes.Building } card && IsFull(card) =>
            BuildingCardDefinition.Definition(card)?.GetProductionCommodity(),
        _ => null,
    };

    bool AmountFlies => textBlockCollectionAmount.Alive?.Visibility == UIElement.VisibilityType.Visible;
    /// <summary>
    /// The amount and the pooled effects under the root end at different times, so both are
    /// checked. A missing root counts as ended, which lets a mode close when no effect was started.
    /// </summary>
    bool EffectsHaveEnded => !AmountFlies && (effectRoot == null || effectRoot.Transform.ChildCount == 0);

    /// <summary>
    /// Set this and the commodity before the label enters CollectXP, because CollectXPBegin reads
    /// both once.
    /// </summary>
    public void SetCollectionAmount(int amount) => collectionAmount = amount;

    public void SetCollectionCommodity(string commodity) => collectionCommodity = commodity;

    public bool CanCollect() => GetMode() == Mode.Collect && !collected && !storeIsFull;

    /// <returns>Whether something was waiting, and has now been taken.</returns>
    public bool InvokeCollect()
    {
        if (CanCollect())
            CollectCommodity();
        else if (GetMode() == Mode.RetentionReward && !collected)
            CollectReward();
        else
            return false;

        return true;
    }

    public void KillPlayingEffects()
    {
        // Counts down so that a release which takes the child from the root does not shift the
        // indexes still to come. A root that is gone gives a start of -1, and nothing runs.
        for (var i = (effectRoot.Alive?.Transform.ChildCount ?? 0) - 1; i >= 0; i--)
            Pooled.Release(effectRoot!.Transform.Child(i).Host);
    }

    static bool IsFull(MetaCard card)
    {
        card.GetProductionValues(out _, out _, out var cap);
        return card.ProductionValue() >= cap;
    }

    /// <summary>
    /// PlayEffectCollect takes this colour whole, which also undoes the fade that FlyAmount left in
    /// the alpha of the text.
    /// </summary>
    static Colour AmountColour(string commodity) => commodity switch
    {
        Commodities.Elixir => Colour.FromBytes(255, 86, 222),
        Commodities.Oil => Colour.White,
        Commodities.XP => Colour.FromBytes(53, 129, 255),
        _ => Colour.FromBytes(254, 180, 19),
    };

    /// <summary>
    /// The flag matters only for Misc cards. InactiveUpdate passes true, so the bubble appears only
    /// when it can be used; the open bubble passes false and still reads its goods when the thing
    /// cannot be invoked.
    /// </summary>
    CommodityAmount? WaitingGoods(MetaCard card, bool mustBeInvokable) => card.Type switch
    {
        CardTypes.Building => GetBuildingCardRewardAvailable(card),
        CardTypes.Misc => GetMiscCardRewardAvailable(card, mustBeInvokable),
        _ => null,
    };

    static CommodityAmount? GetBuildingCardRewardAvailable(MetaCard card)
    {
        card.GetProductionValues(out var produces, out var rate, out _);
        // A building whose request is still queued counts as empty, so the label does not offer
        // the same goods again after the tap.
        if (!produces || CollectionManager.Instance.HasRequest(card.IID))
            return null;

        // Goods show once they exceed what one interval produces, and at least 1. With an interval
        // of 600 seconds and a rate of 2880 a day the threshold is 600 * 2880 / 86400 = 20, so 20
        // stays hidden and 20.7 shows as 20. At a rate of 100 it would be 0.69, and 1 applies
        // instead. Since the value is above 1, the cast cannot give 0.
        var interval = Math.Clamp(MetaConstsManager.MetaConsts.CommodityProductionInterval, 0, LongestProductionInterval);
        var value = card.ProductionValue();
        return value > MathF.Max(interval * rate / SecondsPerDay, 1)
            && BuildingCardDefinition.Definition(card)?.GetProductionCommodity() is { } commodity
                ? new CommodityAmount(commodity, (int)value)
                : null;
    }

    CommodityAmount? GetMiscCardRewardAvailable(MetaCard card, bool processInvokeCondition) =>
        Get<UISelectable>().Alive is { } thing && thing.CanShowRewards() && (!processInvokeCondition || thing.CanInvoke())
            ? FirstReward(card)
            : null;

    static CommodityAmount? FirstReward(MetaCard card)
    {
        // The callback fills this local, so the result depends on it running before
        // ProcessAnyRewards returns. No definition, no reward or an amount of 0 all give null.
        CommodityAmount? first = null;
        CardDefinitionManager.Instance.CardDefinition<MiscCardDefinition>(card.FID)?.ProcessAnyRewards(
            card, firstRewardOnly: true, (commodity, amount) => first = amount > 0 ? new(commodity, amount) : null);
        return first;
    }

    /// <summary>
    /// The mode falls back to Inactive right after the tap, while the request may still be running.
    /// Without the first check the button could come up again before the reply.
    /// </summary>
    bool TempleGiftIsReady() =>
        !collectInFlight && RewardManager.TempleGiftWaits;

    bool AttachButton(string name)
    {
        collected = false;
        button = AttachCanvasDrawer<UIButton>(name);
        button.Alive?.OnReleaseEvent += _ => InvokeCollect();
        // Without a button there is nothing to tap, so the mode is left at once and the caller
        // must stop on false.
        if (button == null)
            SetMode(Mode.Inactive);
        return button != null;
    }

    void CollectBegin()
    {
        if (!AttachButton("Button:Collect"))
            return;

        var bubble = button!.Host;
        // The sign is looked up from the whole label and not from the button, as it shows while
        // the button is hidden.
        fullSign = canvasDrawer!.DrawableElement!.Host.Need<UIElement>("Grid:StoreFull");
        textBlockWaiting = bubble.Need<UITextBlock>("TextBlock:Waiting");
        (collectCards, shownWaiting, storeIsFull) = (default, -1, false);
        if (GetCard() is { } card && WaitingGoods(card, mustBeInvokable: false) is var (commodity, _))
        {
            // The commodity's name is also the name of its sprite.
            bubble.Need<UIImage>("Image:Commodity").AtlasSprite = commodity;
            fullSign.Host.Need<UIImage>("Image:Commodity").AtlasSprite = commodity;
            textBlockWaiting.FontColour = AmountColour(commodity) with { A = textBlockWaiting.FontColour.A };
        }

        RefreshBubble();
    }

    void CollectUpdate()
    {
        if (collected)
        {
            // The label stays until the amount and effects are done, since going Inactive destroys
            // them.
            if (EffectsHaveEnded)
                SetMode(Mode.Inactive);
            return;
        }

        // A building's goods grow without any change to its cards, so it also refreshes on its
        // turn. Visibility is set in every step, because placing a building can begin or end
        // between refreshes.
        if (collectCards.HaveChanged || ProducesOnItsTurn())
            RefreshBubble();
        ShowBubble();
    }

    /// <summary>
    /// The subtype is null for a card without a building definition, such as a barge, which
    /// therefore refreshes only on card changes.
    /// </summary>
    bool ProducesOnItsTurn() => buildingSubType != null && ResourceManager.Instance.IsMyUpdate(this);

    /// <summary>
    /// It shows how much waits. While the stores can take none of it there is only a small red sign, which leaves the
    /// buildings behind it to be seen and touched.
    /// </summary>
    void RefreshBubble()
    {
        var cardsChanged = collectCards.Changes();
        if (GetCard() is not { } card || WaitingGoods(card, mustBeInvokable: false) is not var (commodity, amount))
            return;

        if (amount != shownWaiting)
            textBlockWaiting!.Text = MenuMode_Helpers.FormatNumber(shownWaiting = amount);
        if (!cardsChanged)
            return;

        // What a barge brings is paid in full, also above what the stores hold.
        var limit = card.Type == CardTypes.Building
            ? MissionManager.GetIslandCards()!.GetResourceCapacities().GetValueOrDefault(commodity, -1)
            : -1;
        // A limit of -1 means none, and also stands for a commodity missing from the capacities.
        // With a limit of 500, holding 500 is full, while 499 is not, however much waits.
        storeIsFull = limit >= 0 && Profile.Commodity(commodity) >= limit;
        ShowBubble();
    }

    /// <summary>It would hide the building that is being placed behind it.</summary>
    void ShowBubble()
    {
        var shown = !UIGame.IsPlacingBuilding;
        button.Alive?.SetShown(shown && !storeIsFull);
        fullSign.Alive?.SetShown(shown && storeIsFull);
    }

    void CollectCommodity()
    {
        // Returns before collected is set, so the label can still be tapped once its card is
        // found.
        if (GetCard() is not { } card)
            return;

        if (BuildingCardDefinition.Definition(card)?.GetProductionCommodity() is { } commodity)
        {
            CollectionManager.Instance.AddRequest(card.IID);
            PlayEffectCollect((int)card.ProductionValue(), commodity);
        }
        else if (card.Type == CardTypes.Misc && Get<UISelectable>().Alive is { } thing && thing.CanInvoke())
        {
            thing.Invoke();
        }

        // Only the button is hidden, as the flying amount belongs to the same label. If no effect
        // was started, the next CollectUpdate ends the mode.
        button.Alive?.Visibility = UIElement.VisibilityType.Collapsed;
        collected = true;
    }

    void CollectXPBegin()
    {
        // Attaching comes first, because it finds the text and effect root that PlayEffectCollect
        // needs.
        AttachCanvasDrawer<UIElement>("Grid:Parts");
        PlayEffectCollect(collectionAmount, collectionCommodity);
    }

    void CollectXPUpdate()
    {
        if (EffectsHaveEnded)
            SetMode(Mode.Inactive);
    }

    void PlayEffectCollect(int amount, string commodity)
    {
        // Returning here leaves the amount hidden, so EffectsHaveEnded does not wait for it.
        if (amount < 1 || ModalNewLockedAreaDialog.IsVisible() || textBlockCollectionAmount.Alive is not { } text)
            return;

        MenuMode_Helpers.PlayEffectCollect(amount, commodity, effectRoot, simple: true, effect: null, Layers.User_QORUI);
        (text.Text, text.FontColour, text.Offset) =
            (MenuMode_Helpers.FormatNumber(amount), AmountColour(commodity), Vector2.Zero);
        text.Visibility = UIElement.VisibilityType.Visible;
    }

    void FlyAmount()
    {
        if (!AmountFlies)
            return;

        var text = textBlockCollectionAmount!;
        text.Offset -= new Vector2(0, Clock.Delta * AmountRise / AmountSeconds);
        // The share of the rise that is done, with up being negative. After 0.75 seconds the
        // offset is -112.5 and the share 0.75, so alpha is 2 * 0.25 = 0.5. Up to one half the text
        // keeps its full colour, and at 1 it is hidden and put back.
        var way = -text.Offset.Y / AmountRise;
        if (way >= 1)
            (text.Visibility, text.Offset) = (UIElement.VisibilityType.Hidden, Vector2.Zero);
        else if (way > 0.5f)
            text.FontColour = text.FontColour with { A = 2 * (1 - way) };
    }

    void RetentionRewardBegin()
    {
        if (AttachButton("Button:Reward"))
            button!.Host.Need<UITextBlock>("TextBlock:Message").Text = TextManager.Msg("BUILDMESSAGE_RewardCollect");
    }

    void RetentionRewardUpdate()
    {
        // Ends at once after a tap, as this mode plays no effects in the label, and also when the
        // gift no longer waits.
        if (collected || !RewardManager.TempleGiftWaits)
            SetMode(Mode.Inactive);
    }

    void CollectReward()
    {
        if (collectInFlight)
            return;

        if (GetCard() != null)
            RequestRetentionReward();
        button.Alive?.Visibility = UIElement.VisibilityType.Collapsed;
        collected = true;
    }

    void RequestRetentionReward()
    {
        // Set before the request goes out, so that the reply, however soon it comes, is what
        // clears it.
        collectInFlight = true;
        Audio.Post("Hud/Select", Host);
        Audio.Post("Hud/Resource/Collect_OpenChest", Host);

        // Taken before the request, so the snapshot holds the cards as they were without the gift.
        Profile.SnapshotCards();
        Profile.RequestRetentionReward(error =>
        {
            // Cleared on failure too, so the button can come back while the gift still waits. The
            // dialog opens only if at least one reward was gathered.
            collectInFlight = false;
            if (error)
                ServerErrorHandler.ProcessServerError();
            else if (new RewardCardHelper().GatherRewards(null) is [_, ..] gifts)
                ModalCardRewardDialog.InvokeAsync_Volcano(gifts, onComplete: null);
        });
    }
}
