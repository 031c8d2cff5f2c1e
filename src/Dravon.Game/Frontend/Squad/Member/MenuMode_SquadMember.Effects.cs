namespace Dravon;

// How a stronger member is celebrated: the flash of a level, the promotion's effect, and the prestige's panel.
public partial class MenuMode_SquadMember
{
    const float FlashInterval = 0.25f, FlashSeconds = 2, FirstShake = 0.05f, ShakeSeconds = 1.5f, ShakeDecay = 0.75f;
    const float FailsafeSeconds = 30;

    PromotionEffect promotion = null!;
    TimelineController levelUpEffect = null!, prestigeTimeline = null!, maxLevelTimeline = null!;
    float levelUpEffectsTimeout, levelUpShake;

    /// <summary>What the next filling of the screen starts.</summary>
    bool playPromotion, playEvolve;

    bool prestigeInProgress;

    bool PrestigeIsShowing => prestigeTimeline.Host.Active;

    static void Restart(TimelineController timeline)
    {
        timeline.Host.Active = true;
        timeline.Time = 0;
        timeline.Update();
    }

    void BindEffects(SceneObject scene)
    {
        promotion = new(scene.Need<TimelineController>("PF_HUD_PromotionComplete"));
        levelUpEffect = scene.Need<TimelineController>("UI_LevelUP_Effect");
        prestigeTimeline = scene.Need<TimelineController>("PF_HUD_Prestige");
        maxLevelTimeline = scene.Need<TimelineController>("PF_HUD_MAXLevel");
    }

    void StartDueEffect()
    {
        if (playPromotion && GetSquadCard(-1) is { } card)
            StartLoad(PlayPromotionEffect_Async(card));
        else if (playEvolve)
            StartLoad(CelebrateArrival());

        playPromotion = playEvolve = false;
    }

    void UpdateEffects()
    {
        uiGridSigns.SetDrawn(!promotion.IsShowing && !PrestigeIsShowing);
        uiGridNeighbours.SetDrawn(!IsFiring && CanMoveCharacter());
        var button = ItemInfoStrip.GetPurchaseButtonLevelUp();
        button.SetActive(!maxLevelTimeline.Host.Active);
        if (!prestigeInProgress || PrestigeIsShowing)
            return;

        prestigeInProgress = false;
        button.EnableButton(true);
    }

    void EndEffects()
    {
        promotion.Hide();
        levelUpEffect.Host.Active = prestigeTimeline.Host.Active = maxLevelTimeline.Host.Active = false;
        (prestigeInProgress, levelUpTimeout) = (false, 0);
        ModalTopStripDialog.DisableBackButton(false);
    }

    void Celebrate()
    {
        (levelUpEffectsTimeout, levelUpShake) = (0, FirstShake);
        PlayLevelUpEffects();
    }

    /// <summary>An evolved member is a new figure, and must stand before it can cheer.</summary>
    Steps CelebrateArrival()
    {
        while (!characterViewer[CentreSlot].GetPoseIsActive() || characterIsShowing == 0)
            yield return Wait.Frame;

        Celebrate();
    }

    /// <summary>Called in every step, it flashes four times a second, and shakes less each time.</summary>
    void PlayLevelUpEffects()
    {
        if ((levelUpEffectsTimeout -= Clock.Delta) >= 0)
            return;

        levelUpEffect.Host.Active = false; // its bursts begin when they are switched on
        levelUpEffect.Host.Active = true;
        levelUpEffect.PlayRange(0, FlashSeconds, TimelineRange.EndAction.Pause, default, forceUpdate: true);
        if (GetSquadCard(-1) is { } card)
            levelUpEffect.Get<MaterialColorTintMessage>().Alive?.SetElement(SquadCardDefinition.GetATKType(card));

        characterViewer[CentreSlot].SetLevelUpTrigger();
        (CurrentCameraTarget, levelUpTimeout, levelUpEffectsTimeout) = (ZoomedCameraName, 1, FlashInterval);
        shakeController.ActivateShake(ShakeSeconds, levelUpShake);
        shakeController.ShakeHold = 0;
        levelUpShake *= ShakeDecay;
    }

    Steps PlayPromotionEffect_Async(MetaCard card)
    {
        ModalTopStripDialog.DisableBackButton(true);
        promotion.Show(card);
        Celebrate();

        var counting = true;
        for (var waited = 0f; promotion.IsShowing && waited < FailsafeSeconds; waited += Clock.Delta)
        {
            yield return Wait.Frame;
            PlayLevelUpEffects();
            if (InputManager.TouchBegan(0))
                promotion.Hurry();

            if (!counting || promotion.Count())
                continue;

            counting = false;
            if (card.BuffCount > 0 && StepOf(card) is { } step && step.Rank == SquadCardDefinition.GetMaxRank(step))
                OfferNewestBuff(card);
        }

        ModalTopStripDialog.DisableBackButton(false);
    }

    void ShowPrestige(MetaCard card, SquadCardDefinition step)
    {
        (playPromotion, prestigeInProgress) = (false, true);
        Restart(prestigeTimeline);
        ItemInfoStrip.GetPurchaseButtonLevelUp().EnableButton(false);

        var before = new MetaCard(card) { PrestigeLevel = card.PrestigeLevel - 1 };
        var panel = prestigeTimeline.Host;
        Tell("HP", SquadCardDefinition.GetBoostedHP(before), SquadCardDefinition.GetBoostedHP(card));
        Tell("ATK", SquadCardDefinition.GetBoostedATK(before), SquadCardDefinition.GetBoostedATK(card));
        panel.Need<UITextBlock>("TextBlock (5)").Text = $"{SquadCardDefinition.GetMaxRank(step) - 1}";
        panel.Need<UITextBlock>("TextBlock: XP").Text =
            $"{SquadCardDefinition.GetMinLevel(step)}/{SquadCardDefinition.GetMaxLevel(step)}";
        panel.Need<UITextBlock>("TextBlock: Prestige").Text = $"{card.PrestigeLevel}";
        panel.Need<UIImage>("Image: XP").FillAmount = 0;

        void Tell(string figure, float old, float now)
        {
            panel.Need<UITextBlock>($"TextBlock: {figure}").Text = MenuMode_Helpers.FormatFPNumber(now);
            panel.Need<UITextBlock>($"TextBlock: {figure} delta").Text =
                $"+{MenuMode_Helpers.FormatFPNumber(now - old)}";
        }
    }
}
