/*
 * Offers the player's squad cards in groups and hands the choice to the callback given to Show.
 * Bind comes first, and Update must keep running, since it drives the slide. A click reaches
 * Choose, which closes the panel and then passes on a card or Remove. Hide only starts the slide
 * out; OnWindowHidden, at its end, stops drawing the panel and gives up the fader. The tiles are
 * built at the first showing and kept for later ones, until CleanUp releases them.
 */
using SpecialType = Dravon.XUIGroupedCardList.UICardGroup.SpecialType;
using SquadMember = Dravon.MissionRequirementSet.SquadMember;

namespace Dravon;

/// <summary>Slides in over the island, and lets the player choose who takes a seat in the boat.</summary>
public sealed class SquadSelectPanel
{
    const float SlideSeconds = 0.15f, OffScreenOffset = -640;

    readonly XUIButtonSet buttons = new();
    readonly CardGrid cardGrid = new();
    readonly XUIElementTransitionHelper transitionHelper = new();
    Action<MetaID?, SpecialType>? onComplete;
    UIElement uiBase = null!;
    XUIButton buttonClose = null!;
    bool populateCards = true;
    int backgroundFaderSlot = -1;

    public bool IsOpen { get; private set; }

    public void Bind(UIElement root)
    {
        uiBase = root;
        buttons.Bind(root.Host, "Button: Background", _ => Hide(), XUIButton.StateType.Unknown);
        buttonClose = buttons.Bind(root.Host, "Button: Close", _ => Hide());

        cardGrid.Bind(
            root.Host.Need<UIScrollViewer>("ScrollViewer: Cards"), root.Host.Need<UIStackPanel>("StackPanel: Cards"));
        cardGrid.SetClickCardHandler((card, _) => Choose(card.IID, SpecialType.None));
        cardGrid.SetClickSpecialHandler(_ => Choose(null, SpecialType.Remove));
        cardGrid.SetPostCreateCardDelegate(UpdateCardState);

        transitionHelper.Clear();
        transitionHelper.Add(new(
            root.Host.Need<UIElement>("Grid: Content"), XUIElementTransitionHelper.Orientation.Horizontal, SlideSeconds,
            OffScreenOffset, 0, OnWindowHidden, 0, 0, null, null,
            EasingFunctions.EaseType.CircEaseIn, EasingFunctions.EaseType.CircEaseOut));
        transitionHelper.SetOffScreen();
        root.SetDrawn(false);
    }

    /// <param name="barrackCards">Those who sit in the bank now.</param>
    /// <param name="onChosen">Not called if the panel is only closed.</param>
    public void Show(
        MissionRequirementSet? requirementSet, int barrackMaxRank, bool showRemoveCard, List<SquadMember> barrackCards,
        Action<MetaID?, SpecialType> onChosen)
    {
        // A showing while the panel is open is ignored, and its callback is not kept.
        if (IsOpen)
            return;

        (IsOpen, onComplete) = (true, onChosen);
        ModalDialogBase.LayoutCloseButton(buttonClose.GetUIButton());
        buttons.InstallEventHandlers();
        // Hide pops this same delegate. The IsOpen tests at the head of both methods keep each
        // push paired with one pop.
        MenuController.Instance.PushBackButtonDelegate(Hide);

        var members = ProfileManager.Instance.SquadCards.Select(MemberOf).OfType<SquadMember>()
            .Where(member => member.CardDef.Rank <= barrackMaxRank)
            .ToList();
        // Members who fail the requirements still get tiles, only hidden, so that a later Refresh
        // can reveal them. Without a requirement set the comparison is null == false, which is not
        // true, so nobody is hidden.
        var hidden = members.Where(member => requirementSet?.GetIsValidBarrackCard(member, barrackCards) == false)
            .Select(member => member.Card.IID)
            .ToHashSet();
        if (populateCards)
            cardGrid.FirstPopulate(members, hidden, showRemoveCard);
        else
            cardGrid.Refresh(hidden);

        populateCards = false;
        cardGrid.UpdateCardStates(UpdateCardState);
        uiBase.SetDrawn(true);
        uiBase.Root.Alive?.ForceUpdate();
        transitionHelper.TransitionOnScreen();

        var depth = 0;
        // The depth is the sum of the ZIndex values up through the parents: 10 inside a parent
        // with 5 gives 15, and the fader goes to 14, just beneath the panel.
        for (var element = uiBase; element != null; element = element.Parent)
            depth += element.ZIndex;
        // If the panel is opened again while it slides out, the former fader is still up and its
        // slot still held, so no second one is asked for.
        if (backgroundFaderSlot < 0)
            backgroundFaderSlot =
                MenuController.Instance.UIHelper.ShowFader(Layers.User_QORUI, depth - 1, useDarkFader: false);
    }

    public void Hide()
    {
        if (!IsOpen)
            return;

        // Cleared before the slide starts, because OnWindowHidden does nothing while the panel
        // counts as open.
        IsOpen = false;
        buttons.RemoveEventHandlers();
        MenuController.Instance.PopBackButtonDelegate(Hide);
        transitionHelper.TransitionOffScreen();
    }

    public void Update()
    {
        transitionHelper.Update();
        if (uiBase.Visibility == UIElement.VisibilityType.Visible)
            cardGrid.Update();
    }

    /// <summary>Closes at once. The next showing lists the cards anew.</summary>
    public void CleanUp()
    {
        Hide();
        // Hide has only started the slide, so the panel is put off screen and the end of the slide
        // is run by hand, before the tiles are released.
        transitionHelper.SetOffScreen();
        OnWindowHidden();
        cardGrid.Release();
        populateCards = true;
    }

    public void Shutdown()
    {
        cardGrid.Shutdown();
        transitionHelper.Clear();
    }

    /// <summary>
    /// Null for a missing card or one without a squad definition; callers drop those with OfType.
    /// </summary>
    internal static SquadMember? MemberOf(MetaCard? card) =>
        CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(card?.FID) is { } step
            ? new(card!, step)
            : null;

    static void UpdateCardState(XUIMiniSquadCard miniCard)
    {
        miniCard.EnabledPreviewOnLongClick(1);
        miniCard.EnabledPreviewOnPressureTouch();
        miniCard.HideImageText();
        miniCard.SetGreyedOut(false);
        miniCard.HideOverlay();
    }

    void Choose(MetaID? card, SpecialType special)
    {
        // The tiles can still be seen while the panel slides out, and a click on one then must not
        // choose a second time.
        if (!IsOpen)
            return;

        Audio.Post("Hud/Select");
        // Closed before the callback runs, so the callback finds IsOpen false and can open the
        // panel again.
        Hide();
        onComplete?.Invoke(card, special);
    }

    void OnWindowHidden()
    {
        // Opened again before the slide out had ended, the panel must stay drawn and keep its
        // fader.
        if (IsOpen)
            return;

        uiBase.SetDrawn(false);
        MenuController.Instance.UIHelper.HideFader(backgroundFaderSlot);
        backgroundFaderSlot = -1;
    }

    sealed class CardGrid() : SquadCardGrid(ModalPickSquadMemberDialog.PreferenceKeyPrefix, columns: 3)
    {
        public void FirstPopulate(List<SquadMember> members, HashSet<MetaID> hidden, bool showRemoveCard)
        {
            var lists = SortIntoGroups(members.Select(member => member.Card));
            // At most one Remove tile: it goes to the first group, in the order of CardGroups,
            // that has members. With no members at all there is none.
            Populate(
                lists, RemoveTileIn(CardGroups.Keys.Where(lists.ContainsKey).Take(showRemoveCard ? 1 : 0)), hidden);
        }

        public void Refresh(HashSet<MetaID> hidden)
        {
            RefreshHiddenCards(hidden, transitionDuration: 0.01f);
            EnsureContentIsVisible();
        }
    }
}
