namespace Dravon;

/// <summary>What the player can have the carrier do, at home and on the map alike.</summary>
public static class Carrier
{
    public static bool IsUnlocked => Profile.HasCard(AttributeCardDefinition.Carrier);

    /// <summary>Null if the server does not sell the repair.</summary>
    public static PurchaseItem? UnlockItem =>
        MetaPurchaseManager.Instance.GetPurchaseItemsByCardID(AttributeCardDefinition.Carrier) is [var item, ..] ? item : null;

    static ProfileManager Profile => ProfileManager.Instance;

    /// <summary>Offers the repair, unless the tutorial has something to say first.</summary>
    public static void OfferUnlock(Action onUnlocked)
    {
        if (IsUnlocked || TutorialSpeaksFirst() || UnlockItem is not { } item
            || ModalPurchasePromptDialog.FetchDialog().Alive is not { } prompt)
            return;

        prompt.SetActionHandler(_ => MenuMode_Helpers.AskServer(done => Profile.RequestPurchaseItem(item.Id, done), () =>
        {
            if (IsUnlocked)
                onUnlocked();
        }));
        prompt.SetCloseHandler(null);
        prompt.InvokeDialogForCommodity(
            TextManager.Msg("PVP_Unlock_Title"), TextManager.Msg("PVP_Unlock_Prompt"), item.Price,
            TextManager.Msg("PVP_Unlock_ButtonTitle"));
    }

    /// <param name="stats">The counters of the screen on show, which trophies and shield now join.</param>
    public static void Celebrate(ResourceManager.PlayerStatTypes stats)
    {
        Audio.Post("Hud/PvP_Unlock");
        ResourceManager.Instance.EnableStats(stats | ResourceManager.PlayerStatTypes.PVP, 0);
        TutorialDialog.DoPVPShipUnlocked();
    }

    /// <summary>Sets out to find a rival once the player can pay for the search and has agreed to.</summary>
    /// <param name="entryMode">The screen to come back to.</param>
    public static void StartRaid(MenuModes entryMode, UIControl control)
    {
        if (IsUnlocked)
            XUIPurchaseButton.CheckPurchaseIsValid(MenuMode_Helpers.GetPVPAttackCost(), control, SetOut);

        void SetOut(UIControl _)
        {
            MissionManager.Instance.SetPvPEntryMode(entryMode);
            SquadBuilderHelper.TransitionToSquadBuilderOrStart(MetaConstsManager.MetaConsts.MissionUID_pvpEnemy);
        }
    }

    /// <summary>A clip that is watched to its end pays for the next search.</summary>
    public static void PlayMovie()
    {
        if (IsUnlocked)
            MenuMode_Helpers.PlayClipFor(MenuMode_Helpers.AdZonePvPVipSpin, Profile.RequestFreePvPSpin);
    }

    static bool TutorialSpeaksFirst()
    {
        if (!Lesson.EnterName.IsLearnt)
        {
            TutorialDialog.OpenTutorialConversation("TUTORIALDIALOG_NoPVPUntilEnterName", null, 0.5f);
            return true;
        }

        if (Lesson.PvPShip.IsCurrent)
        {
            MenuMode_MainMenu.ClearOldTutorial();
            return false;
        }

        if (Lesson.PvPShip.IsLearnt)
            return false;

        if (TutorialDialog.DoPVPShip(force: true))
            MenuMode_Archipelago.ShowLesson();
        return true;
    }
}
