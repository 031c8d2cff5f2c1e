namespace Dravon;

// How a stronger member is celebrated: the flash of a level, the promotion's effect, and the prestige's panel.
public partial class MenuMode_SquadMember
{
    const float FailsafeSeconds = 30;

    LevelUpFlash levelUpFlash = null!;
    PromotionEffect promotion = null!;
    PrestigeEffect prestige = null!;
    TimelineController maxLevelTimeline = null!;

    /// <summary>Of the member whose details show.</summary>
    Due due;

    /// <summary>What is still to come of a promotion: its celebration, and after that the choice of its buff.</summary>
    enum Due { Nothing, Celebration, Buff }

    /// <remarks>Settings of older versions hold a word for each.</remarks>
    static Due DueOf(MetaCard card)
    {
        var older = PlayerPrefsHelper.ReadBool($"UI_SquadMember_UnseenPromotion_{card.IID}") ? Due.Celebration
            : PlayerPrefsHelper.ReadBool($"UI_SquadMember_UnseenBuff_{card.IID}") ? Due.Buff
            : Due.Nothing;
        return (Due)PlayerPrefsHelper.ReadInt(DueKey(card), (int)older);
    }

    static string DueKey(MetaCard card) => $"UI_SquadMember_Due_{card.IID}";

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

    /// <summary>Even a crash must not lose what is due, nor bring it again.</summary>
    void SetDue(Due what)
    {
        due = what;
        if (GetSquadCard(-1) is not { } card)
            return;

        PlayerPrefsHelper.WriteInt(DueKey(card), (int)what);
        Prefs.Save();
    }

    /// <summary>As soon as the promotion has ended and nothing else is in the way.</summary>
    void ShowWhatIsDue()
    {
        if (due == Due.Nothing || !IsFree || Stages.IsSwiping
            || GetSquadCard(-1) is not { } card || card.UnderConstruction())
            return;

        // The end of a transition would swallow the white flash.
        if (due == Due.Celebration && !TransitionInActive && !TransitionOutActive)
            OnFinishedPromotion();
        else if (due == Due.Buff && card.BuffCount > 0)
            generalBuffs.OfferNewestBuff(card);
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
            if (due == Due.Buff)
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
