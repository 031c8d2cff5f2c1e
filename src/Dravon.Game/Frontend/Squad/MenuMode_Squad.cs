namespace Dravon;

/// <summary>The screen on which the player seats the squad. Its changes are sent when the player leaves.</summary>
public sealed partial class MenuMode_Squad : MenuMode
{
    const string ModeScene = "MenuScene_Squad";

    readonly PageMySquad pageMySquad = new();
    bool barracksSetupFinished, processingModeChange;

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        pageMySquad.Bind(MenuController.GetSceneRootNode(ModeScene)!);
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        barracksSetupFinished = false;
        base.Begin(menu, previousMode);
        if (BarrackCardDefinition.BuildBarrackList() is [({ } barrack, _), ..])
            menu.StartCoroutine(SquadBuilderHelper.AutoAddSquadMembers(barrack, MenuMode_Helpers.OrShowError(Open)));
        else
            Open();

        void Open()
        {
            pageMySquad.OnBegin((MenuModes)previousMode, VisibleSquadCardFIDs());
            menu.PushBackButtonDelegate(OnAndroidBackButton);
            MenuController.ForceUIRootUpdate(ModeScene);
            if (Lesson.EquipSquad.IsCurrent)
                TutorialDialog.OpenTutorialConversation("TUTORIALDIALOG_EquipSquad2", null, initialDelay: 0.5f);

            barracksSetupFinished = true;
        }
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        pageMySquad.Update();
    }

    public override bool Change(MenuController menu, int nextMode)
    {
        // A restart asks once, perhaps while changes are under way, whose answer may never come.
        if (GameFlowController.ForceRestart || GameFlowController.PendingRestart)
            return base.Change(menu, nextMode);

        if (processingModeChange)
            return false;

        if (!pageMySquad.Squad.GetHasChangesToCommit())
            return base.Change(menu, nextMode);

        processingModeChange = true;
        pageMySquad.Squad.BakeChanges(error =>
        {
            processingModeChange = false;
            if (error)
                ModalBottomStripDialog.HighlightMode(Mode);
            else if (MenuController.GetMode() == Mode)
                base.Change(menu, nextMode);
        });
        return false;
    }

    public override void SaveForGood() => pageMySquad.Squad.SaveForGood();

    public override void End(MenuController menu, int nextMode)
    {
        pageMySquad.OnEnd();
        menu.PopBackButtonDelegate(OnAndroidBackButton);
        base.End(menu, nextMode);
    }

    public override void Shutdown(MenuController menu)
    {
        pageMySquad.OnShutdown();
        base.Shutdown(menu);
    }

    /// <summary>For a member's screen that does not lead back here: the tiles kept for the return can go.</summary>
    public void DropCardGrids() => pageMySquad.DropCardGrids();

    protected override string[] DoEnumerateScenes() => [ModeScene];

    protected override void OnCardsChanged()
    {
        base.OnCardsChanged();
        if (barracksSetupFinished)
            pageMySquad.OnCardsChanged();
    }

    protected override bool CanBeginTransitionIn() => barracksSetupFinished;

    static void OnAndroidBackButton() => MenuController.TransitionToMode(MenuModes.MainMenu);

    /// <summary>One card of every member that can be collected, the rarest first.</summary>
    static List<string> VisibleSquadCardFIDs()
    {
        var definitions = CardDefinitionManager.Instance;
        var families = MenuMode_Helpers
            .ExtractIndicesFromCommaSeparatedString(MetaConstsManager.MetaConsts.SquadVisibleCardIndices)
            .Select(number => $"squad{number:D4}")
            .ToHashSet();
        return
        [
            .. definitions.CardDefinitions<SquadCardDefinition>()
                .Where(step => !string.IsNullOrEmpty(step.BaseID) && families.Remove(FriendlyIDs.Base(step.FriendlyID)))
                .Select(step => step.FriendlyID)
                .OrderByDescending(id => definitions.GetRarity(id, CardRarity.Common)),
        ];
    }
}
