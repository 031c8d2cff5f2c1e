namespace Dravon;

// What the player buys here: levels, promotions and their end, evolution, and another buff.
public partial class MenuMode_SquadMember
{
    GeneralBuffPanel generalBuffs = null!;

    /// <summary>The dialog that this screen opened last.</summary>
    ModalDialogBase? dialog;

    /// <summary>The member on show is about to be celebrated, and must not be swiped away before.</summary>
    bool isWhitening;

    protected virtual void OnClickLevelUp(UIControl control)
    {
        if (promotion.IsShowing || prestige.IsShowing || Stages.IsSwiping)
            return;

        FireEnd();
        if (GetSquadCard(-1) is not { } card || card.UnderConstruction() || StepOf(card) is not { Next: { } next } step)
            return;

        var evolves = !string.IsNullOrEmpty(step.TransmuteID);
        if (IsPlainLevelUp(step, next))
            LevelUp(card, next);
        else if (evolves || SquadCardDefinition.GetMaxRank(step) == step.Rank + 1)
            OpenPickPath(card, evolves ? () => OnEvolve(step.TransmuteID!) : null);
        else if (ModalPickPathDialog.HasAllBuffs(card))
            ShowNotice("SQUAD_MaxGeneralBuffs");
        else
            OpenPromotion(card);
    }

    /// <summary>After the last step the button says itself that there is no other.</summary>
    void OnClickDisabledLevelUp(UIControl control)
    {
        if (StepOf(GetSquadCard(-1))?.Next != null)
            ShowNotice("SQUAD_LevelUpDisabled");
    }

    static void ShowNotice(string stem) =>
        MenuMode_Helpers.ShowNotice($"{stem}_Title", $"{stem}_Body", $"{stem}_Button");

    void LevelUp(MetaCard card, SquadCardDefinition next)
    {
        var isLesson = Lesson.UpgradeSquad.IsCurrent && Lesson.UpgradeSquad.Pupil?.IID == card.IID;
        var profile = ProfileManager.Instance;
        MenuMode_Helpers.AskServer(done => profile.RequestLevelUpSpecific(card.IID, [], immediate: false, done), () =>
        {
            RefillDetails();
            if (GetSquadCard(-1)?.FID != next.FriendlyID)
                return; // refused

            Audio.Post("Hud/Promote_Begin");
            Celebrate();
            if (next == next.GetMaxLevelDef())
                Restart(maxLevelTimeline);
            if (isLesson && !profile.Rules.CanAfford(next.LevelUpCost))
                TutorialDialog.DoUpgradeSquad_1End();
        });
    }

    void OpenPromotion(MetaCard card)
    {
        if (ModalSquadEvoDialog.FetchDialog().Alive is not { } evoDialog)
            return;

        dialog = evoDialog;
        evoDialog.SetPromoteItem(card);
        evoDialog.InvokeDialog(OnPromotion, onClose: null);
    }

    void OpenPickPath(MetaCard card, Action? onEvolve)
    {
        if (ModalPickPathDialog.FetchDialog().Alive is not { } pickPathDialog)
            return;

        dialog = pickPathDialog;
        pickPathDialog.SetPromoteItem(card);
        pickPathDialog.InvokeDialog(OnPromotion, onClose: null, onEvolve);
    }

    void OnPromotion()
    {
        var trainee = GetSquadCard(-1);
        NoticePromotion(trainee);
        SetDue(Due.Celebration);
        if (trainee?.UnderConstruction() == true)
        {
            BehindWhite(ShowPromoted);
            return;
        }

        touch.Reset();
        ShowPromoted();
        OnFinishedPromotion();
    }

    void ShowPromoted()
    {
        PopulateSquadMemberDetails(promoted: true);
        Stages.PoseCurrent();
    }

    void OnClickFinishNow(UIControl control)
    {
        FireEnd();
        EndPromotionLesson();
        if (!Stages.IsSwiping && GetSquadCard(-1) is { } card)
            MenuMode_Helpers.AskServer(done => ProfileManager.Instance.RequestFinishLevelUp(card.IID, done));
    }

    /// <summary>Who leaves before the screen is white sees it at the next visit.</summary>
    void OnFinishedPromotion()
    {
        EndPromotionLesson();
        Audio.Post("Hud/Promote_Complete");
        BehindWhite(() =>
        {
            if (GetSquadCard(-1) is not { } card || StepOf(card) is not { } step)
                return;

            var bringsBuff = card.BuffCount > 0 && step.Rank == SquadCardDefinition.GetMaxRank(step);
            SetDue(bringsBuff ? Due.Buff : Due.Nothing);
            ShowAfresh(refreshCharacterModel: false);
            if (step.Rank > 1)
                StartLoad(PlayPromotionEffect_Async(card));
        });
    }

    void OnKeepBuff()
    {
        SetDue(Due.Nothing);
        RefillDetails();
    }

    void OnEvolve(string transmuteID)
    {
        Audio.Post("Hud/Promote_Complete");
        BehindWhite(() =>
        {
            if (StepOf(Pairs.Name(transmuteID)) is { } target)
                TurnTo(target);

            ItemInfoStrip.ForgetFigures();
            ShowAfresh(refreshCharacterModel: true);
            StartLoad(CelebrateArrival());
        });
    }

    /// <summary>The card may have kept its id, or have gone into one that the list lacks.</summary>
    void TurnTo(SquadCardDefinition evolved)
    {
        var profile = ProfileManager.Instance;
        if (StepOf(GetSquadCard(-1))?.BaseID == evolved.BaseID)
            return;

        SquadCardList.RemoveAll(id => profile.FindCard(id) == null);
        CurrSquadIdx = SquadCardList.FindLastIndex(id => StepOf(profile.FindCard(id))?.BaseID == evolved.BaseID);
        if (CurrSquadIdx >= 0 || SquadCardDefinition.GetOwnedCard(evolved.FriendlyID, profile.Rules) is not { } card)
            return;

        SquadCardList.Insert(0, card.IID);
        CurrSquadIdx = 0;
    }

    void ShowAfresh(bool refreshCharacterModel)
    {
        FireEnd();
        Stages.EndPromotion();
        showingIID = null;
        PopulateFirstTime(refreshCharacterModel);
    }

    void BehindWhite(Action change)
    {
        var menu = MenuController.Instance;
        isWhitening = true;
        menu.StartWhiteOutTransition(fadeToWhite: true, () =>
        {
            isWhitening = false;
            if (MenuController.GetMode() != Mode || TransitionOutActive)
                return;

            change();
            menu.StartWhiteOutTransition(fadeToWhite: false, onFinish: null);
        });
    }

    void OnChangeBuff()
    {
        if (GetSquadCard(-1) is not { } card)
            return;

        var spins = card.SpinBuffIndex;
        MenuMode_Helpers.AskServer(done => ProfileManager.Instance.RequestSpinBuff(card.IID, done), () =>
        {
            if (GetSquadCard(-1) is { BuffCount: > 0 } spun && spun.SpinBuffIndex != spins) // or it was refused
                generalBuffs.OfferDrawnBuff(spun);
        });
    }
}
