namespace Dravon;

// How a stronger member is celebrated: the flash of a level, the promotion's effect, and the prestige's panel.
public partial class MenuMode_SquadMember
{
    const float FailsafeSeconds = 30;
    const string UnseenKeyPrefix = "UI_SquadMember_UnseenPromotion_";

    LevelUpFlash levelUpFlash = null!;
    PromotionEffect promotion = null!;
    PrestigeEffect prestige = null!;
    TimelineController maxLevelTimeline = null!;

    /// <summary>What the next filling of the screen starts.</summary>
    bool playPromotion, playEvolve;

    /// <summary>The promotion of the member whose details show has ended, and was not celebrated yet.</summary>
    bool hasUnseenPromotion;

    static string UnseenKey(MetaCard card) => UnseenKeyPrefix + card.IID;

    /// <summary>Even a crash must not lose the celebration, nor bring it again.</summary>
    static void MarkUnseen(MetaCard? card, bool unseen)
    {
        if (card == null)
            return;

        PlayerPrefsHelper.WriteBool(UnseenKey(card), unseen);
        Prefs.Save();
    }

    static void Restart(TimelineController timeline)
    {
        timeline.Host.Active = true;
        timeline.Time = 0;
        timeline.Update();
    }

    void BindEffects(SceneObject scene)
    {
        levelUpFlash = new(scene.Need<TimelineController>("UI_LevelUP_Effect"), View);
        promotion = new(scene.Need<TimelineController>("PF_HUD_PromotionComplete"));
        prestige = new(scene.Need<TimelineController>("PF_HUD_Prestige"));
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
        var celebrates = promotion.IsShowing || prestige.IsShowing;
        uiGridSigns.SetDrawn(!celebrates && !IsFiring); // the targets pass behind them
        ModalTopStripDialog.DisableBackButton(celebrates);
        uiGridNeighbours.SetDrawn(!IsFiring && CanMoveCharacter());
        ItemInfoStrip.GetPurchaseButtonLevelUp().SetActive(!maxLevelTimeline.Host.Active);
    }

    void EndEffects()
    {
        levelUpFlash.Hide();
        promotion.Hide();
        prestige.Hide();
        maxLevelTimeline.Host.Active = false;
        ModalTopStripDialog.DisableBackButton(false);
    }

    void Celebrate() => levelUpFlash.Begin(Stages.Current, GetSquadCard(-1));

    /// <summary>An evolved member is a new figure, and must stand before it can cheer.</summary>
    Steps CelebrateArrival()
    {
        while (!Stages.CurrentStands)
            yield return Wait.Frame;

        Celebrate();
    }

    Steps PlayPromotionEffect_Async(MetaCard card)
    {
        var bringsBuff =
            card.BuffCount > 0 && StepOf(card) is { } step && step.Rank == SquadCardDefinition.GetMaxRank(step);
        if (bringsBuff)
            GeneralBuffPanel.MarkUndecided(card);

        promotion.Show(card);
        Celebrate();

        var counting = true;
        for (var waited = 0f; promotion.IsShowing && waited < FailsafeSeconds; waited += Clock.Delta)
        {
            yield return Wait.Frame;
            levelUpFlash.PlayLevelUpEffects(Stages.Current, card);
            if (InputManager.GoesOn && waited > Input.FirstMoment)
                promotion.Hurry();

            if (!counting || promotion.Count())
                continue;

            counting = false;
            if (bringsBuff)
                generalBuffs.OfferNewestBuff(card);
        }
    }

    Steps PlayPrestigeEffect(MetaCard card, SquadCardDefinition step)
    {
        var button = ItemInfoStrip.GetPurchaseButtonLevelUp();
        button.EnableButton(false);
        prestige.Show(card, step);
        Celebrate();
        while (prestige.IsShowing)
        {
            yield return Wait.Frame;
            levelUpFlash.PlayLevelUpEffects(Stages.Current, card);
        }

        button.EnableButton(true);
    }
}
