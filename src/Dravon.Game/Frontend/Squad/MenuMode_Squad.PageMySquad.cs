namespace Dravon;

public sealed partial class MenuMode_Squad
{
    /// <summary>The barrack above, and below it the members that the player has and those still to be found.</summary>
    public sealed partial class PageMySquad
    {
        const int CardsInARow = 4;

        readonly XUITabBar squadSelectTabBar = new();
        readonly MissingCardGrid missingCardGrid = new();
        readonly CardDrag cardDrag = new();
        SceneObject uiRoot = null!;

        /// <summary>The player only went to look at a card, and comes back to the same tiles.</summary>
        bool preserveCardGrids;

        CardsWatch populatedCards;

        /// <summary>One card of every member that can be collected.</summary>
        List<string> visibleSquadCardFIDs = [];

        /// <summary>All members of the player's when the collection was filled.</summary>
        MetaID[] shownMembers = [];

        public XUISquadBarrackItem Squad { get; } = new();

        public CardGrid Collection { get; } = new();

        static MetaID[] Members => Array.ConvertAll(ProfileManager.Instance.SquadCards, member => member.IID);

        public void Bind(SceneObject scene)
        {
            uiRoot = scene.Need("Grid: Page My Squad");
            Squad.Bind(uiRoot.Need("Grid: Squad"), uiRoot.Need("Grid: Notes"));
            squadSelectTabBar.SetEventHandler(bank =>
            {
                Squad.SetBank(bank);
                Lesson.EquipSquad.End(); // it is about a seat of the other bank
            });
            for (var bank = 0; bank < SquadManager.BanksPerBarrack; bank++)
            {
                squadSelectTabBar.AddTabButton(
                    uiRoot.Need<UIButton>($"Button: Select Barrack {bank}"), bank, XUITabBar.Position.Middle);
            }

            var cards = uiRoot.Need("Border: Cards");
            Collection.Bind(cards, Squad);
            Collection.SetClickCardHandler(OnClickCard);
            Collection.SetClickSpecialHandler(
                static tile => ModalToolTipDialog.ShowTip(tile, TextManager.Msg("TOOLTIP_RemoveMember")));
            Collection.SetLongClickCardHandler(OnLongClickCard, MetaConstsManager.MetaConsts.SquadEnableDragDelay);
            missingCardGrid.Bind(cards);
            cardDrag.Bind(scene.Need<UIGrid>("Grid: Card Drag"), Squad, Collection);
        }

        public void OnBegin(MenuModes previousMode, List<string> visibleSquadCardFIDs)
        {
            this.visibleSquadCardFIDs = visibleSquadCardFIDs;
            Squad.SetSortCriteria(Collection.GetActiveSortCriteria(), updateCards: false);
            if (BarrackCardDefinition.BuildBarrackList() is [var (card, definition), ..])
            {
                Squad.Populate(card, definition, Collection.RefreshHiddenCards, OnClickCard);
                squadSelectTabBar.HighlightTab(Squad.Bank);
            }

            PopulateCounts();
            var isBack = previousMode == MenuModes.SquadMember;
            if (isBack && preserveCardGrids && !populatedCards.HaveChanged)
                Collection.HideSeenMarks();
            else
                PopulateCardGrids();
            if (!isBack)
                Collection.ScrollToTop(); // new members stand there

            preserveCardGrids = false;
            DressCards();
        }

        /// <summary>Members and medals also come while the page is open. Tiles see to promotions by themselves.</summary>
        public void OnCardsChanged()
        {
            PopulateCounts();
            if (cardDrag.IsActive || Members.SequenceEqual(shownMembers))
                return;

            PopulateCardGrids();
            DressCards();
        }

        public void Update()
        {
            Squad.Update();
            Collection.Update();
            missingCardGrid.Update();
            var wasDragging = cardDrag.IsActive;
            cardDrag.Update();
            if (wasDragging && !cardDrag.IsActive)
                OnCardsChanged(); // those who came meanwhile had to wait
        }

        public void OnEnd()
        {
            cardDrag.CleanUp();
            Squad.CleanUp();
            if (!preserveCardGrids)
                DropCardGrids();
        }

        public void OnShutdown()
        {
            Collection.Shutdown();
            missingCardGrid.Shutdown();
        }

        public void DropCardGrids()
        {
            Collection.Release();
            missingCardGrid.Release();
            preserveCardGrids = false;
        }

        static void UpdateCardState(XUIMiniSquadCard miniCard)
        {
            miniCard.ShowPromoteOverlay(true);
            miniCard.SetGreyedOut(false);
            miniCard.HideOverlay();
        }

        static void UpdateMissingCardState(XUIMiniSquadCard miniCard)
        {
            miniCard.DisableClick();
            miniCard.ShowPromoteOverlay(false);
            miniCard.SetGreyedOut(true);
            miniCard.HideIconRank();
            miniCard.ShowOverlay(XUIMiniSquadCard.OverlayType.Black, TextManager.Msg("MINISQUADCARD_Mystery_Locked"));
        }

        void PopulateCardGrids()
        {
            populatedCards.Note();
            shownMembers = Members;
            Collection.Refresh();
            missingCardGrid.Refresh(visibleSquadCardFIDs);
        }

        void DressCards()
        {
            Collection.UpdateCardStates(UpdateCardState);
            missingCardGrid.UpdateCardStates(UpdateMissingCardState);
        }

        void PopulateCounts()
        {
            uiRoot.Need<UITextBlock>("TextBlock: Cards Footer").Text = TextManager.Msg(
                "SQUAD_MySquad_Footer_CardCount",
                ("<VALUE>", MenuMode_Helpers.FormatNumber(ProfileManager.Instance.SquadCards.Length)),
                ("<TOTAL>", MenuMode_Helpers.FormatNumber(visibleSquadCardFIDs.Count)));
            PopulateMedals();
        }

        void PopulateMedals()
        {
            foreach (var colour in (string[])["Red", "Green", "Blue", "Purple", "Yellow"])
            {
                uiRoot.Need<UITextBlock>($"TextBlock: Medal{colour}").Text =
                    MenuMode_Helpers.FormatNumberToMinimal(
                        ProfileManager.Instance.Commodity($"commodityMedal{colour}"));
            }
        }

        void OnClickCard(MetaCard? card, XUIMiniSquadCard miniCard)
        {
            if (card == null)
            {
                ModalToolTipDialog.ShowTip(miniCard.GetUIElement()!, TextManager.Msg("TOOLTIP_FreeSeat"));
                return;
            }

            preserveCardGrids = true;
            Audio.Post("Hud/Select");
            MenuMode_SquadMember.SquadCardList = Collection.FetchSortedCardList(card);
            MenuMode_SquadMember.CurrSquadIdx = MenuMode_SquadMember.SquadCardList.IndexOf(card.IID);
            MenuController.TransitionToMode(MenuModes.SquadMember);
        }

        void OnLongClickCard(MetaCard card, XUIMiniSquadCard miniCard) =>
            cardDrag.StartDrag(card, miniCard, Collection.GetActiveSortCriteria(), CardDrag.FromCollection);
    }
}
