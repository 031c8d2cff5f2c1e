namespace Dravon;

public abstract partial class UIGachaPanelBase
{
    /// <summary>What a sale may hold and its three prices, in a drawer below the header.</summary>
    protected sealed class BodyPurchase
    {
        const int ItemCount = 3;
        const float SecondsPerExample = 3;

        /// <summary>The share of the way left that the drawer goes in a second.</summary>
        const float AnimTimeScaler = 8;

        readonly UIElement uiBody;
        readonly UIGrid uiGridContent;
        readonly XUIMiniSquadCard miniCard = new();
        readonly (UIElement Element, XUIPurchaseButton Button)[] purchaseItemsUI;
        CardEventItem? sale;
        FriendlyIDData[] rewardCards = [];
        int miniCardIndex = -1;
        bool expanded, moving;

        public BodyPurchase(UIElement uiBody)
        {
            (this.uiBody, uiGridContent) = (uiBody, uiBody.Host.Need<UIGrid>("Grid: Content"));
            miniCard.Bind(uiBody.Host.Need("UI Small Squad Card"));
            miniCard.EnabledPreviewOnClick();
            miniCard.EnabledPreviewOnPressureTouch();
            purchaseItemsUI = [.. Enumerable.Range(0, ItemCount).Select(BindItem)];
        }

        /// <summary>Also while it opens, and not while it closes.</summary>
        public bool GetIsExpanded() => expanded;

        public bool IsOpening => expanded && moving;

        /// <param name="onClickPurchase">
        /// Also ends a purchase that the player is still asked about when the next sale is shown.
        /// </param>
        public void Show(CardEventItem sale, Action<int> onClickPurchase)
        {
            this.sale = sale;
            (rewardCards, miniCardIndex) = (Array.ConvertAll(sale.ExampleRewards, id => new FriendlyIDData(id)), -1);
            miniCard.GetUIElement().Alive?.SetDrawn(rewardCards.Length > 0);
            CycleExample();
            ShowInfo();
            foreach (var (index, (element, button)) in purchaseItemsUI.Index())
            {
                element.SetShown(index < sale.GetCount());
                if (index >= sale.GetCount())
                    continue;

                element.Host.Need<UITextBlock>("TextBlock: Item Title").Text = sale.PurchaseCountText(index);
                element.Host.Need<UITextBlock>("TextBlock: Item SubTitle").Text = sale.PurchaseSubText(index);
                button.PopulateForCommodity(sale.Price(index), TextManager.Msg("GACHA_Panel_GetNow"));
                button.SetClickHandler(_ => onClickPurchase(index));
            }
        }

        public void SetExpanded(bool expand)
        {
            (expanded, moving) = (expand, true);
            if (expand)
                uiGridContent.SetShown(true);
        }

        public void Update()
        {
            CycleExample();
            if (moving)
                MoveDrawer();
        }

        public void CleanUp() => miniCard.CleanUp();

        (UIElement, XUIPurchaseButton) BindItem(int index)
        {
            var element = uiBody.Host.Need<UIElement>($"Border: Purchase Item {index + 1}");
            var button = new XUIPurchaseButton { AsksSooner = true, StaysOffered = true };
            button.Bind(element.Host.Need<UIButton>("UI Purchase Button"), onClick: null);
            button.AddButtonHandlers();
            return (element, button);
        }

        void CycleExample()
        {
            var index = rewardCards.Length == 0 ? -1 : (int)(Clock.Now / SecondsPerExample) % rewardCards.Length;
            if (index == miniCardIndex)
                return;

            miniCard.Populate(rewardCards[miniCardIndex = index], prestigeLevel: 0, generalStar: 0);
            miniCard.HideNew();
            ShowInfo(); // the player may have got somebody meanwhile
        }

        void ShowInfo() => uiBody.Host.Need<UITextBlock>("TextBlock: Info").Text = sale!.BodyText;

        void MoveDrawer()
        {
            var left = (expanded ? uiGridContent.Height + uiGridContent.Margin.Vertical : 0) - uiBody.Height;
            moving = MathF.Abs(left) > 1;
            uiBody.Height += moving ? left * MathF.Min(1, Clock.Delta * AnimTimeScaler) : left;
            uiGridContent.SetShown(expanded || moving);
        }
    }
}
