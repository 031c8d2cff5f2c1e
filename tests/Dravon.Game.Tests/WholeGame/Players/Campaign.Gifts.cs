using Tab = Dravon.ChatWindow.ActiveTab;

namespace Dravon.Game.Tests;

// What is to be had for looking in: quests, packs, gifts, letters, the cartel and the event.
sealed partial class Campaign
{
    const string Crate = "vuxgems1";

    /// <summary>Once in each sitting.</summary>
    void DoRounds()
    {
        Harvest();
        LoadGuns();
        if (game.Profile.GetHQTroopInfo(out var seated, out var seats) && seated < seats && !Purse.TownHut.UnderConstruction())
            Errand("asks for guards", AskForGuards);
        if (Player.GetHQLevel() >= Player.Tunables.MinLevelForGachaMode && NotifyIcon_Gacha.GetHasFreeGachaAvailable())
            Errand("opens the free pack", OpenFreePack, () => !NotifyIcon_Gacha.GetHasFreeGachaAvailable());
        if (Hand.Sees("Button:Ashore"))
            Errand("looks along the shore", () => Tap("Button:Ashore"));
        if (Named<UIButton>("Button:Reward").FirstOrDefault() != null)
            Errand("visits the temple", VisitTemple);
        if (Hand.Sees("Button: Chat"))
            Errand("reads her letters", ReadLetters);
        if (Hand.Sees("Button: Quest Event"))
            Errand("looks at the event", () => Open("Button: Quest Event", MenuModes.QuestEvent));
        if (Carrier.IsUnlocked)
            Errand("looks at her league", () => Open("Button: Leaderboards", MenuModes.Leaderboards));

        Errand("looks into the shop", TakeCrate);
    }

    bool CollectQuest() => Quest is { } quest && quest.CriteriaMet()
        && Errand($"collects {quest.UID}", () => Tap("Button:Quest"), () => QuestManager.Instance.QuestCollected(quest.UID));

    bool TakeDailyGift()
    {
        if (Screen is not (MenuModes.MainMenu or MenuModes.Archipelago) || !UIRoot.IsModalActive())
            return false;

        var button = Array.Find(["Button: Claim", "Button: Play", "Button: Resume"], Hand.Sees);
        var isPlaying = CashSwipe.CachedInstance.Alive is { Mode: < CashSwipe.SwipeMode.TimeUp };
        if (button == null && !isPlaying)
            return false;

        Note($"  gift: {button}");
        Hand.Wait(1);
        if (button != null)
            TapIfAsked(button);
        var swipes = isPlaying || button == "Button: Play" ? 100 : 0;
        for (var swipe = 0; swipe < swipes && CashSwipe.Instance.Mode != CashSwipe.SwipeMode.TimeUp; swipe++)
            game.Run("drag 0.5 0.25 to 0.5 0.55 in 0.15\nwait 0.15");
        return true;
    }

    void OpenFreePack()
    {
        Open("Button: Gacha", MenuModes.Gacha);
        Tap(Named<UIElement>("Body: Free").First().Host.Need<UIButton>("UI Purchase Button"));
    }

    void VisitTemple()
    {
        var temple = SceneObject.All<ResourceItem>().First(label => label.GetMode() == ResourceItem.Mode.RetentionReward);
        LookAt(temple.Transform.Position);
        Tap("Button:Reward");
    }

    void ReadLetters()
    {
        Tap("Button: Chat", $"Button: Tab {Tab.Rewards}");
        for (var letter = 0; letter < 10 && Hand.Sees("Button: Action"); letter++)
        {
            Tap("Button: Action");
            Hand.Wait(1);
            if (ModalCardRewardDialog.IsActive())
                game.TapThroughReveal();
            Hand.Wait(1);
        }
    }

    void TakeCrate()
    {
        Tap(ResourceManager.Instance.GetGemShopButton()!);
        Tap($"Button: {Crate}");
        TapIfAsked("Button: Action");
    }

    void AskForGuards()
    {
        Select(Purse.TownHut);
        Tap("Button:RequestTroops");
        Hand.Wait(1);
        TapIfAsked("Button: Send");
    }

    bool JoinCartel() => Quest?.Criteria.HasPrefix("inClan") == true && !Player.InCartel && Errand(
        "joins a cartel",
        () =>
        {
            Tap("Button: Chat", $"Button: Tab {Tab.Cartel}");
            Await(() => CartelSteps.Rows("Cartel: ").Length > 0, "cartel to join");
            Open($"Cartel: {CartelSteps.Rows("Cartel: ")[0]}", MenuModes.CartelView);
            Tap("Button: Action");
        },
        () => Player.InCartel);
}
